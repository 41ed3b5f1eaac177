/*
 * Turns a failed request into a report in two forms, plain text and HTML, built from the same
 * lines. The request comes first, then the state of the page, the error and whatever was answered.
 * `showFailure` asks for it when network debugging is on, shows the HTML and returns the text to
 * its caller.
 */
import texts from '@common/texts/services'
import type { ClientEnvironment, PageState } from '../environment'
import { escapeHtmlLite } from '../text'
import type { HttpFailure, HttpRequest } from './http'

/**
 * The dots come on top of the limit: "abcdef" cut at 4 gives "abcd...", 7 characters.
 */
const cut = (text: string, longest: number) => (text.length > longest ? `${text.slice(0, longest)}...` : text)

/** A failed request in all detail, for those who switched the network report on. It holds no token. */
export function reportFailure(
  environment: ClientEnvironment,
  page: PageState,
  failure: HttpFailure,
  request: HttpRequest,
  message: string,
): { text: string; html: string } {
  // An entry whose condition is `false` stays in the list as that value until the filter drops it.
  // The hint at the end appears only when there was no HTTP status.
  const lines = [
    ...describeRequest(request),
    `page: ${environment.pageAddress()}`,
    `apiEnv: ${page.apiEnvironment()}`,
    environment.host.kind === 'desktop' && 'desktop host: yes',
    `online: ${environment.window.isOnline()}`,
    ...describeError(failure.error),
    failure.status !== undefined && `http code: ${failure.status}`,
    failure.statusText && `http statusText: ${failure.statusText}`,
    failure.body !== undefined && `response: ${cut(textOf(failure.body), 4000)}`,
    failure.status === undefined && texts.texts.noAnswerHint[page.language()],
  ].filter((line) => typeof line === 'string')
  // Escaped line by line, since a response may itself be an HTML page. The line breaks survive
  // through `pre-wrap` in the style.
  const escaped = `${escapeHtmlLite(message)}\n\n${lines.map(escapeHtmlLite).join('\n')}`
  const look =
    'text-align:left;max-height:55vh;overflow:auto;white-space:pre-wrap;word-break:break-word;font-size:12px;line-height:1.45'
  return { text: [message, ...lines].join('\n'), html: `<div style="${look}">${escaped}</div>` }
}

function describeRequest({ method, address, timeout, headers }: HttpRequest): string[] {
  // The name is compared exactly, so the masking depends on the spelling `Authorization` that
  // `buildRequest` uses.
  const shown = Object.fromEntries(
    Object.entries(headers).map(([name, value]) => [name, name === 'Authorization' ? 'Bearer ***' : value]),
  )
  return [
    `request: ${method} ${address}`,
    `timeout(ms): ${timeout}`,
    `request.headers: ${cut(JSON.stringify(shown), 2000)}`,
  ]
}

/**
 * A failure made from an HTTP answer has no `error` and adds no lines here.
 */
function describeError(error: unknown): string[] {
  if (!(error instanceof Error)) return []
  const { message, name, stack } = error
  return [
    `error.message: ${message}`,
    `error.code: ${name}`,
    ...(stack ? [`error.stack:\n${cut(stack, 2500)}`] : []),
  ]
}

/**
 * The caller rules out `undefined` first, for which `JSON.stringify` would return no string for
 * `cut` to measure.
 */
const textOf = (body: unknown) => (typeof body === 'string' ? body : JSON.stringify(body))
