/** Serves the addresses of our own schemes, `kovra:` for the client's pages and `item:` for pictures. */
import Gio from 'gi://Gio'
import GLib from 'gi://GLib'
import Soup from 'gi://Soup?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import type { SchemeAnswer, SchemeQuestion } from '../protocol'

const OWN_SCHEMES = ['kovra', 'item']

/** What the host answers, or what this program serves by itself. */
export type Served = Omit<SchemeAnswer, 'body'> & { body: SchemeAnswer['body'] | { bytes: GLib.Bytes } }

/** Must run before the first page of the context exists. */
export function serveSchemes(
  context: WebKit2.WebContext,
  answer: (question: SchemeQuestion, body: () => Gio.InputStream) => Promise<Served>,
): void {
  const security = context.get_security_manager()
  for (const scheme of OWN_SCHEMES) {
    security.register_uri_scheme_as_secure(scheme)
    security.register_uri_scheme_as_cors_enabled(scheme)
    context.register_uri_scheme(scheme, (request) => {
      const question = {
        scheme,
        method: request.get_http_method() || 'GET',
        address: request.get_uri(),
        headers: headersOf(request),
      }
      answer(question, () => request.get_http_body())
        .then((found) => finish(request, found))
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

function finish(request: WebKit2.URISchemeRequest, answer: Served): void {
  const headers = new Soup.MessageHeaders(Soup.MessageHeadersType.RESPONSE)
  for (const [name, value] of Object.entries(answer.headers)) headers.append(name, value)
  const content = contentOf(answer.body)
  headers.replace('content-length', String(content.get_size()))
  const response = new WebKit2.URISchemeResponse({
    stream: Gio.MemoryInputStream.new_from_bytes(content),
    stream_length: content.get_size(),
  })
  response.set_status(answer.status, null)
  // The page asks for the type in two places, and each has its own source.
  response.set_content_type(answer.headers['content-type'] ?? '')
  response.set_http_headers(headers)
  request.finish_with_response(response)
}

function contentOf(body: Served['body']): GLib.Bytes {
  if ('bytes' in body) return body.bytes
  if ('text' in body) return new GLib.Bytes(new TextEncoder().encode(body.text))
  if ('base64' in body) return new GLib.Bytes(GLib.base64_decode(body.base64))
  // Mapped, not read: a large file costs no memory.
  return GLib.MappedFile.new(body.file, false).get_bytes()
}
