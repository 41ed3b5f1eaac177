/** What concerns the agent as a whole: its setup, its greeting, its settings and its points. */
import { fillText } from '@common/texts/define'
import agentTexts from '@common/texts/serviceAgent'
import { refuse } from '../http/answers'
import type { AccountCall, Endpoints } from '../http/routes'
import { takeScript } from '../simulation/ai'
import { readDocument, writeDocument } from '../storage/documents'
import {
  beginSetup,
  changeSettings,
  DEFAULT_AGENT_NAME,
  DEFAULT_SETTINGS,
  initializationOf,
  settingsOf,
} from './agentState'
import { addConversation, conversationOfInsight } from './conversations/conversations'
import { respond } from './conversations/respond'
import { findResponse, responseOf } from './conversations/responses'
import { insightCardOf } from './insightContext'
import { agentHandlers, refusals } from './refusals'
import { introduce, LONGEST_NAME } from './rules/answer'

const { texts } = agentTexts

function initialize({ backend, session }: AccountCall) {
  const { status, can_initialize } = initializationOf(backend, session.account)
  if (status === 'initializing') return refusals.initializing
  if (can_initialize) beginSetup(backend, session.account)
  return initializationOf(backend, session.account)
}

/** The agent greets once. Who has deleted the greeting is not greeted again. */
function greet({ backend, language, session: { account } }: AccountCall) {
  const greeted = readDocument<number>(backend, account, 'agent-greeting')
  const job = greeted
    ? findResponse(backend, account, greeted.value)
    : backend.database.write(() => {
        const conversation = addConversation(backend, account, {
          channel: 'api',
          title: texts.greeting.title[language],
        })
        const script = takeScript(backend, account, 'agent-greeting')
        const started = respond(
          backend,
          account,
          { conversation, channel: 'api', language, script },
          introduce,
        )
        writeDocument(backend, account, 'agent-greeting', started.id)
        return started
      })
  const state = !job ? 'excluded' : greeted ? 'existing' : 'started'
  return { state, show_starter_prompts: true, response: job && responseOf(backend, job) }
}

function saveSettings({ backend, fields, language, session }: AccountCall) {
  const given = Object.entries(DEFAULT_SETTINGS).flatMap(([name, usual]) =>
    typeof fields.all[name] === typeof usual ? [[name, fields.all[name]]] : [],
  )
  const change = Object.fromEntries(given) as Partial<typeof DEFAULT_SETTINGS>
  if (change.agent_name !== undefined) change.agent_name = change.agent_name.trim() || DEFAULT_AGENT_NAME
  if (Array.from(change.agent_name ?? '').length > LONGEST_NAME)
    return refuse(fillText(texts.name.tooLong[language], { count: LONGEST_NAME }))
  changeSettings(backend, session.account, change)
  return settingsOf(backend, session.account)
}

function readInsightContext({ backend, fields, session }: AccountCall) {
  const id = fields.text('insight_id') || fields.text('chat_id')
  const card = insightCardOf(backend, session.account, id)
  if (!card) return refusals.noInsight
  const conversation_id = conversationOfInsight(backend, session.account, card.insight_id)?.id ?? ''
  return { insight_id: card.insight_id, chat_id: card.chat_id, conversation_id, insight_card: card }
}

export const agentEndpoints: Endpoints = {
  account: {
    ...agentHandlers(
      {
        'GET /api/v1/agent/initialization': ({ backend, session }) =>
          initializationOf(backend, session.account),
        'POST /api/v1/agent/initialize': initialize,
        'GET /api/v1/agent/settings': ({ backend, session }) => settingsOf(backend, session.account),
        'PUT /api/v1/agent/settings': saveSettings,
        // Nobody pays for what runs on their own machine.
        'GET /api/v1/agent/quota': () => ({ unlimited: true }),
        'GET /api/v1/agent/insight-context': readInsightContext,
      },
      { beforeSetup: true },
    ),
    ...agentHandlers({ 'POST /api/v1/agent/onboarding': greet }),
  },
}
