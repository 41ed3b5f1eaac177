/** The service names why the agent could not do something by a word, in one of several places of its answer. */
import { isRecord, isText } from '@common/checks'
import { ServiceCode } from '@common/service/answer'
import type { Failed, Outcome, Refused } from '@web/services'
import { recordOf, textOf } from './loose'

export const AGENT_ERROR_INIT_REQUIRED = 'agent_initialization_required'
export const AGENT_ERROR_INIT_IN_PROGRESS = 'agent_initialization_in_progress'
export const STREAM_POSITION_UNAVAILABLE = 'stream_position_unavailable'

/** The word in an envelope, an error body or an error frame; empty when there is none. */
export function errorCodeIn(body: unknown): string {
  const { data, error, code } = recordOf(body)
  const named = recordOf(data).error || recordOf(data).error_code || error
  const word = isRecord(named) ? named.code || named.error_code : named
  if (word && isText(word)) return word
  if (Number(code) === ServiceCode.aiDisabled) return 'ai_disabled'
  return isText(code) ? code : ''
}

/** What the service says about it for the user. */
export function errorMessageIn(body: unknown): string {
  const { error, message } = recordOf(body)
  return textOf(recordOf(error).message || message)
}

/** Why a request did not succeed. The service's own words go before ours. */
export const messageOf = (outcome: Refused | Failed, fallback = outcome.message): string =>
  errorMessageIn(outcome.kind === 'failed' ? outcome.body : outcome) || fallback

export const agentErrorCode = (outcome: Outcome): string =>
  outcome.kind === 'failed' ? errorCodeIn(outcome.body) || 'upstream_unavailable' : errorCodeIn(outcome)
