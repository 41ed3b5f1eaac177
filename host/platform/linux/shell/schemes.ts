/** Serves the addresses of our own schemes, `kovra:` for the client's pages and `item:` for pictures. */
import Gio from 'gi://Gio'
import GLib from 'gi://GLib'
import Soup from 'gi://Soup?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import type { SchemeAnswer, SchemeQuestion } from '../protocol'

const OWN_SCHEMES = ['kovra', 'item']

/** Must run before the first page of the context exists. */
export function serveSchemes(
  context: WebKit2.WebContext,
  answer: (question: SchemeQuestion) => Promise<SchemeAnswer>,
): void {
  const security = context.get_security_manager()
  for (const scheme of OWN_SCHEMES) {
    security.register_uri_scheme_as_secure(scheme)
    security.register_uri_scheme_as_cors_enabled(scheme)
    context.register_uri_scheme(scheme, (request) => {
      const headers = headersOf(request)
      answer({
        scheme,
        method: request.get_http_method() || 'GET',
        address: request.get_uri(),
        headers,
      })
        .then((found) => finish(request, found, headers.range))
        .catch((error: Error) =>
          request.finish_error(
            GLib.Error.new_literal(Gio.io_error_quark(), Gio.IOErrorEnum.FAILED, String(error.message)),
          ),
        )
    })
  }
}

function headersOf(request: WebKit2.URISchemeRequest): Record<string, string> {
  const headers: Record<string, string> = {}
  request.get_http_headers()?.foreach((name, value) => {
    headers[name.toLowerCase()] = value
  })
  return headers
}

function finish(request: WebKit2.URISchemeRequest, answer: SchemeAnswer, range?: string): void {
  const headers = new Soup.MessageHeaders(Soup.MessageHeadersType.RESPONSE)
  for (const [name, value] of Object.entries(answer.headers)) headers.append(name, value)
  let { status } = answer
  let content = contentOf(answer.body)
  const part = range && status === 200 ? partOf(range, content.get_size()) : null
  if (part) {
    headers.append('content-range', `bytes ${part.start}-${part.end}/${content.get_size()}`)
    content = content.new_from_bytes(part.start, part.end - part.start + 1)
    status = 206
  }
  headers.replace('content-length', String(content.get_size()))
  const response = new WebKit2.URISchemeResponse({
    stream: Gio.MemoryInputStream.new_from_bytes(content),
    stream_length: content.get_size(),
  })
  response.set_status(status, null)
  // The page asks for the type in two places, and each has its own source.
  response.set_content_type(answer.headers['content-type'] ?? '')
  response.set_http_headers(headers)
  request.finish_with_response(response)
}

function contentOf(body: SchemeAnswer['body']): GLib.Bytes {
  if ('text' in body) return new GLib.Bytes(new TextEncoder().encode(body.text))
  if ('base64' in body) return new GLib.Bytes(GLib.base64_decode(body.base64))
  // Mapped, not read: a part of a large file costs only that part.
  return GLib.MappedFile.new(body.file, false).get_bytes()
}

/** The bytes that a header like "bytes=100-199" asks for, or null for all of them. */
function partOf(range: string, size: number): { start: number; end: number } | null {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(range) ?? []
  if (size === 0 || (!from && !to)) return null
  const start = from ? Number(from) : Math.max(0, size - Number(to))
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1
  return start <= end ? { start, end } : null
}
