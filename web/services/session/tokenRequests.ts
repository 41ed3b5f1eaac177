import type { ServerAuth } from '@common/service/answer'
import type { Parameters } from '@common/service/signature'
import { serviceOrigin } from '../api/addresses'
import { sendRequest, type HttpAnswer, type HttpFailure } from '../api/http'
import { buildRequest } from '../api/request'
import type { ClientEnvironment, PageState } from '../environment'

export type TokenAnswer = HttpAnswer | HttpFailure

/**
 * Asks one of the token endpoints. It goes past the client's ordinary road, which would ask for a token
 * first, and tells the user nothing.
 */
export function createTokenRequests(environment: ClientEnvironment, page: PageState) {
  return (
    path: string,
    parameters: Parameters,
    { token = '', timeout = 15_000 } = {},
  ): Promise<TokenAnswer> => {
    const address = `${serviceOrigin(environment.configuration, page.apiEnvironment())}/api/v2${path}`
    const plan = { method: 'POST', path, address, parameters, options: { timeout } } as const
    return sendRequest(environment, buildRequest(environment, page, plan, token))
  }
}

export type AskForTokens = ReturnType<typeof createTokenRequests>

/** The tokens in an answer, or null when it has none. */
export function tokensOf(answer: TokenAnswer): ServerAuth | null {
  if (answer.kind !== 'answer' || answer.code !== 0) return null
  return (answer.data as { auth?: ServerAuth } | null)?.auth ?? null
}
