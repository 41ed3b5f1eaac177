/*
 * Turns a method, path and parameters into a request to the service and its answer into an
 * outcome. call resolves the address, execute picks the token and may repeat the request once, and
 * send builds and dispatches it. What comes back is either a failure on the way or an answer with
 * a code, and call reports both kinds to the user through the notices. The named calls for memos
 * and the second generation are thin layers over call, while callOtherDomain goes its own way
 * without token or signature.
 */
import { ServiceCode } from '@common/service/answer'
import type { Parameters } from '@common/service/signature'
import { applicationVersion } from '@common/versions'
import type { ClientEnvironment, PageState } from '../environment'
import { AuthError } from '../session/authError'
import type { AuthSession } from '../session/authSession'
import { isAbsolute, isAuthPath, isSameOrigin, serviceOrigin, servicePath } from './addresses'
import type { ApiClient, Method, RequestOptions } from './apiClient'
import { exchange, sendRequest, type HttpAnswer, type HttpFailure, type HttpRequest } from './http'
import { showFailure, showRefusal } from './notices'
import type { Failed, Outcome } from './outcome'
import { buildCommonHeaders, getPlatform, prepareParams } from './parameters'
import { logProxyPolicy } from './proxyLog'
import { buildRequest, writeRequest, type RequestPlan } from './request'
import { createStreams } from './streams'

/**
 * The request stays with its result because reporting a failure needs the method and address that
 * were sent.
 */
type Sent = { result: HttpAnswer | HttpFailure; request: HttpRequest }

/**
 * A failure on the way says nothing about the token, so only a real answer can count as a
 * rejection.
 */
const isTokenRejected = (result: HttpAnswer | HttpFailure) =>
  result.kind === 'answer' &&
  (result.code === ServiceCode.tokenRejected || result.code === ServiceCode.tokenExpired)

export function createApiClient(
  environment: ClientEnvironment,
  page: PageState,
  authSession: AuthSession,
): ApiClient {
  // Asked anew for every request, so a change of the page's environment takes effect with the next
  // one.
  const origin = () => serviceOrigin(environment.configuration, page.apiEnvironment())
  const baseUrl = () => `${origin()}/api/v1`
  const baseUrlV2 = () => `${origin()}/api/v2`
  const isOwnApiUrl = (address: string) => !isAbsolute(address) || isSameOrigin(address, origin())

  // Builds the request from the plan each time, so that a repeated one carries the renewed token.
  async function send(plan: RequestPlan, token: string): Promise<Sent> {
    const request = buildRequest(environment, page, plan, token)
    logProxyPolicy(environment, page, request)
    return { request, result: await sendRequest(environment, request, plan.options) }
  }

  /** Sends with a fresh token, and once more with a new one if the service rejects it. */
  async function execute(plan: RequestPlan): Promise<Sent> {
    // A foreign address gets an empty token and no renewal. This check comes first, so no option
    // or path can bring the session's token there.
    if (!isOwnApiUrl(plan.address)) return send(plan, '')
    // These take the token as it stands. Renewing it for the very endpoints that renew sessions
    // would lead in a circle.
    if (plan.options.noAuthRetry || isAuthPath(plan.address)) return send(plan, authSession.getAccessToken())
    const token = await authSession.ensureFreshAccessToken()
    const first = await send(plan, token)
    if (!isTokenRejected(first.result)) return first
    try {
      // Told which token was rejected. Without a new one the first answer stands and becomes an
      // ordinary refusal; with one, the second answer counts whatever it is, so there is no third
      // attempt.
      const renewed = await authSession.recoverRejectedRequest(token)
      return renewed ? await send(plan, renewed) : first
    } catch (error) {
      if (!(error instanceof AuthError && error.kind === 'network')) throw error
      // Nobody said that the session is over: the request is to be tried again, like any that failed.
      return { request: first.request, result: { kind: 'failure', reason: 'no-answer', error } }
    }
  }

  // Logs and shows a failure, then hands the caller the text that showFailure answered. An aborted
  // request is left out of the log, since the caller ended it on purpose.
  function reportFailed(failure: HttpFailure, request: HttpRequest, options: RequestOptions): Failed {
    const { reason, status, body, error } = failure
    // The address goes without its query: texts of the user may stand there.
    const [address] = request.address.split('?')
    if (reason !== 'aborted')
      environment.log.error('API call failed:', request.method, address, reason, status ?? error)
    const message = showFailure(environment, page, failure, request, options)
    return { kind: 'failed', reason, status, body, message }
  }

  async function call<Data>(
    method: Method,
    path: string,
    parameters: Parameters = {},
    options: RequestOptions = {},
  ): Promise<Outcome<Data>> {
    // "/user/me" becomes an address under "/api/v1", while an absolute address stays as it is.
    // callV2 relies on that to reach "/api/v2".
    const address = isAbsolute(path) ? path : baseUrl() + path
    const { request, result } = await execute({ method, path, address, parameters, options })
    if (result.kind === 'failure') return reportFailed(result, request, options)
    const { code, message, data, error } = result
    // Every other code is a refusal, including a token that was rejected again after the repeat.
    if (code === ServiceCode.ok) return { kind: 'done', data: data as Data, message }
    const refusal = { kind: 'refused', code, message, data, error } as const
    showRefusal(page, refusal, address, options)
    return refusal
  }

  // Skips execute and with it the session. Another host knows no envelope, so the whole body
  // becomes the data and there is no refused outcome.
  async function callOtherDomain<Data>(method: Method, address: string, parameters: Parameters = {}) {
    // The fixed parameters come last and win over the caller's of the same name.
    const sent = {
      ...parameters,
      app_version: applicationVersion,
      platform: getPlatform(environment.userAgent),
    }
    const request = writeRequest(method, address, sent, { headers: buildCommonHeaders(environment, page) })
    logProxyPolicy(environment, page, request)
    const result = await exchange(environment, request)
    if (result.kind === 'failure') return reportFailed(result, request, {})
    return { kind: 'done', data: result.body as Data, message: '' } as const
  }

  const shorthand =
    (method: Method) =>
    <Data>(path: string, parameters?: Parameters, options?: RequestOptions) =>
      call<Data>(method, path, parameters, options)

  const callV2: ApiClient['call'] = (method, path, parameters, options) =>
    call(method, baseUrlV2() + path, parameters, options)

  return {
    call,
    get: shorthand('GET'),
    post: shorthand('POST'),
    put: shorthand('PUT'),
    patch: shorthand('PATCH'),
    delete: shorthand('DELETE'),
    // silent stands after the caller's options, so "failures" or false can't bring the notices
    // back.
    callPromise: (method, path, parameters, options) =>
      call(method, path, parameters, { ...options, silent: true }),
    callAuthV2: (method, path, parameters, options) =>
      callV2(method, path, parameters, { ...options, noAuthRetry: true }),
    callInsightV2: callV2,
    callMemoVersionsV2: callV2,
    callOtherDomain,

    // An empty slug counts as none and creates a memo, just as null does.
    callMemoWrite: (slug, memo, options) =>
      slug
        ? callV2('PUT', servicePath`/memo/${slug}`, memo, options)
        : callV2('POST', '/memo', memo, options),
    callMemoBatchWrite: (memos, options) => callV2('PUT', '/memo/batch-write', { memos }, options),
    callMemoDelete: (slug, options) => callV2('DELETE', servicePath`/memo/${slug}`, {}, options),
    // useBody puts the list into the body, which a DELETE would not do by itself.
    callMemoBatchDelete: (slugs, options) =>
      callV2('DELETE', '/memo/batch-delete', { memo_slugs: slugs }, { ...options, useBody: true }),

    ...createStreams(environment, page, authSession, { baseUrl, baseUrlV2, isOwnApiUrl }),

    getApiEnv: page.apiEnvironment,
    baseUrl,
    baseUrlV2,
    isOwnApiUrl,
    // Lets other code sign parameters the way requests do, even with none given.
    prepareParams: (parameters = {}, path = '', options) =>
      prepareParams(environment, parameters, path, options),
    buildCommonHeaders: () => buildCommonHeaders(environment, page),
  }
}
