/**
 * The agent refuses in two forms: inside the usual envelope, and by an HTTP status where the answer is a bare
 * response. Both carry a word that the client acts on.
 */
import { ServiceCode } from '@common/service/answer'
import type { Text } from '@common/texts/define'
import agentTexts from '@common/texts/serviceAgent'
import { isAiEnabled } from '../accounts/aiSwitch'
import { RawAnswer, refuse } from '../http/answers'
import { jsonResponse } from '../http/exchange'
import type { AccountCall, Call, Handler } from '../http/routes'
import { initializationOf } from './agentState'

const { refusal: texts } = agentTexts.texts

/**
 * A class rather than a plain object, so that `instanceof` can tell a refusal from the data that a
 * handler answers with. One instance serves all calls, so it holds the text in its several
 * languages, and the language is picked only when the answer is built.
 */
export class Refusal {
  constructor(
    readonly status: number,
    readonly code: string,
    readonly text: Text,
  ) {}
}

/**
 * The client tells refusals apart by `code`, and several share `not_found`, where only the text
 * says what is missing. `noExecution` goes the other way: it borrows the words of `noTask` but has
 * a status and a code of its own.
 */
export const refusals = {
  aiOff: new Refusal(403, 'ai_disabled', texts.aiOff),
  notInitialized: new Refusal(409, 'agent_initialization_required', texts.initializationRequired),
  initializing: new Refusal(409, 'agent_initialization_in_progress', texts.initializationInProgress),
  noConversation: new Refusal(404, 'not_found', texts.noConversation),
  noResponse: new Refusal(404, 'not_found', texts.noResponse),
  noInsight: new Refusal(404, 'not_found', texts.noInsight),
  noTask: new Refusal(404, 'not_found', texts.noTask),
  noExecution: new Refusal(409, 'cron_trigger_unavailable', texts.noTask),
  badSchedule: new Refusal(400, 'invalid_schedule', texts.badSchedule),
  stillAnswering: new Refusal(409, 'active_response_conflict', texts.stillAnswering),
  emptyQuestion: new Refusal(400, 'invalid_input', texts.emptyQuestion),
  noPicture: new Refusal(400, 'invalid_file', texts.noPicture),
  positionLost: new Refusal(409, 'stream_position_unavailable', texts.positionLost),
  noWeixin: new Refusal(503, 'weixin_unavailable', texts.noWeixin),
  justBound: new Refusal(409, 'weixin_binding_recently_authorized', texts.justBound),
}

/**
 * Keyed by method and path in one string, such as "GET /api/v1/agent/cron-tasks".
 */
type Handlers = Record<string, Handler<AccountCall>>

/**
 * The status travels as a field of the body: a missing task gives `error: 'not_found'` and
 * `http_status: 404`. Only the switched-off AI has a service code of its own, and it is found by
 * comparing codes, so another refusal with the code `ai_disabled` would get it too.
 */
const inEnvelope = ({ status, code, text }: Refusal, { language }: Call) =>
  refuse(text[language], code === refusals.aiOff.code ? ServiceCode.aiDisabled : ServiceCode.refused, {
    error: code,
    http_status: status,
  })

/**
 * Without an envelope there is no service code, so the HTTP status itself has to carry the
 * failure.
 */
const byStatus = ({ status, code, text }: Refusal, { language }: Call) =>
  new RawAnswer(
    jsonResponse({ error: { type: 'invalid_request_error', code, message: text[language] } }, status),
  )

interface Rules {
  /** Answered before the agent is set up too. */
  beforeSetup?: boolean
  /** Answers and refusals have no envelope. */
  isBare?: boolean
}

/** Puts the checks that all of the agent's endpoints share before handlers, which may return a `Refusal`. */
export function agentHandlers(handlers: Handlers, { beforeSetup, isBare }: Rules = {}): Handlers {
  // Null means that the handler may run.
  function check({ backend, session }: AccountCall): Refusal | null {
    // The switch comes first and holds for `beforeSetup` endpoints too. An account with the AI off
    // and no agent yet is told of the switch, not asked to set the agent up.
    if (!isAiEnabled(backend, session.account)) return refusals.aiOff
    return beforeSetup || initializationOf(backend, session.account).initialized
      ? null
      : refusals.notInitialized
  }
  // Async, so that handlers which answer at once and those which return a promise are treated
  // alike. Errors that a handler throws are not caught here.
  const guarded = (handler: Handler<AccountCall>) => async (call: AccountCall) => {
    // The handler runs only after the checks have passed, so a refused call changes nothing. The
    // `??` looks at the check alone: a handler's own null, as after a deletion, is a valid answer
    // and passes on.
    const answer = check(call) ?? (await handler(call))
    if (answer instanceof Refusal) return isBare ? byStatus(answer, call) : inEnvelope(answer, call)
    // A handler that built its own response, as a `RawAnswer`, keeps it. Other bare answers become
    // JSON here, and those meant for the envelope are returned untouched.
    return isBare && !(answer instanceof RawAnswer) ? new RawAnswer(jsonResponse(answer)) : answer
  }
  return Object.fromEntries(Object.entries(handlers).map(([route, handler]) => [route, guarded(handler)]))
}
