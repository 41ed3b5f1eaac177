/*
 * Prepares event streams: it settles the address, signs the parameters, places them in the query
 * or the body, and hands all of it to a FetchEventSource. Insight task streams only resolve their
 * address against the v2 base and then take the same path with GET. Each stream has its own token
 * variable, which authorize fills and recover reads.
 */
import { writeQuery } from '@common/service/query'
import type { ClientEnvironment, PageState } from '../environment'
import type { AuthSession } from '../session/authSession'
import { isAbsolute, withQuery } from './addresses'
import type { ApiClient } from './apiClient'
import { FetchEventSource } from './fetchEventSource'
import { buildCommonHeaders, prepareParams } from './parameters'
import { logProxyPolicy } from './proxyLog'

type Addresses = Pick<ApiClient, 'baseUrl' | 'baseUrlV2' | 'isOwnApiUrl'>

/** Opens streams on the service. */
export function createStreams(
  environment: ClientEnvironment,
  page: PageState,
  authSession: AuthSession,
  { baseUrl, baseUrlV2, isOwnApiUrl }: Addresses,
): Pick<ApiClient, 'createEventSource' | 'createInsightTaskEventSource'> {
  const open: ApiClient['createEventSource'] = (path, parameters = {}, options = {}) => {
    const { method = 'POST', body, headers = {} } = options
    const address = isAbsolute(path) ? path : `${options.baseUrl ?? baseUrl()}/${path}`
    const hasBody = body !== undefined && body !== null
    // With a body, the parameters argument is ignored: what gets signed is queryParams, which then
    // travels in the query.
    const signed = prepareParams(environment, hasBody ? (options.queryParams ?? {}) : parameters, path)
    // A POST without a body sends the signed parameters as JSON; with useQueryParams it sends them
    // both in the query and as JSON.
    const inQuery = hasBody || method === 'GET' || options.useQueryParams
    const sendsBody = method !== 'GET' && method !== 'DELETE'
    logProxyPolicy(environment, page, { method, address }, 'renderer-sse')
    let token = ''
    return new FetchEventSource(environment, {
      method,
      address: inQuery ? withQuery(address, writeQuery(signed)) : address,
      body: sendsBody ? JSON.stringify(hasBody ? body : signed) : undefined,
      headers: {
        ...(sendsBody ? { 'Content-Type': 'application/json' } : {}),
        ...buildCommonHeaders(environment, page),
        ...headers,
      },
      // An address outside the service gets no bearer. The token is kept so that recover can name
      // the very one that was rejected.
      authorize: async (): Promise<Record<string, string>> => {
        if (!isOwnApiUrl(address)) return {}
        token = await authSession.ensureFreshAccessToken()
        return { Authorization: `Bearer ${token}` }
      },
      recover: async () => isOwnApiUrl(address) && Boolean(await authSession.recoverRejectedRequest(token)),
    })
  }

  return {
    createEventSource: open,
    createInsightTaskEventSource(address, parameters) {
      // A leading slash starts from the origin and drops the path of the base: with a base ending
      // in /api/v2, "/x" leads to /x, but "x" leads to /api/v2/x.
      const absolute = isAbsolute(address)
        ? address
        : address.startsWith('/')
          ? new URL(address, baseUrlV2()).href
          : `${baseUrlV2()}/${address}`
      return open(absolute, parameters, { method: 'GET' })
    },
  }
}
