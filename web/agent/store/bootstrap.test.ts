// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { done, openScriptedChat } from '../testing/scriptedAgent'
import { followupReturnId } from './agentInsightFollowup'

function openReadyChat() {
  const opened = openScriptedChat()
  const { on } = opened
  on('/initialization', () => done({ initialized: true }))
  on('/onboarding', () => done({ state: 'existing', conversation_id: 'greeting' }))
  for (const id of ['asked', 'last', 'newest', 'greeting']) on(`/sessions/${id}`, () => done({}))
  on('/sessions/deleted', () => done({ sessions: [] }))
  on('/sessions/unreachable', () => 'nothing')
  return opened
}

test.each([
  ['the one that is asked for', 'asked', 'last', 1, 'asked'],
  ['the last one', '', 'last', 1, 'last'],
  ['a new one, if the user had begun one', '', '', 1, ''],
  ['the newest, when the last one is gone', '', 'deleted', 1, 'newest'],
  ['the last one, also when it cannot be reached', '', 'unreachable', 1, 'unreachable'],
  ['the greeting, when no other has content', '', null, 0, 'greeting'],
])('the conversation that opens is %s', async (_, sessionId, last, response_count, opened) => {
  const { chat, on, stored } = openReadyChat()
  on('/sessions', () => done({ sessions: [{ conversation_id: 'newest', response_count }] }))
  if (last !== null) stored.set('agent_last_session_1', JSON.stringify({ id: last }))
  await chat.bootstrap({ sessionId })
  expect([chat.currentConversationId, chat.bootstrapping]).toEqual([opened, false])
})

test('waiting for the agent outlasts a lost connection, and a later failure does not make it look new', async () => {
  const { chat, on, clock } = openReadyChat()
  on('/initialization', () => done({ status: 'initializing' }))
  await chat.bootstrap()
  on('/initialization', () => 'nothing')
  await clock.advance(5000)
  expect(chat.isInitInProgress).toBe(true)
  on('/initialization', () => done({ initialized: true }))
  await clock.advance(2000)
  expect([chat.initializing, chat.currentConversationId]).toEqual([false, 'greeting'])
  on('/initialization', () => ({ code: 1 }))
  await chat.refreshAccess()
  expect(chat.isInitialized).toBe(true)
})

test('an insight waits for the agent to be set up, and its first turn names it', async () => {
  const { chat, on, asked } = openReadyChat()
  on('/initialization', () => done({ initialized: asked('/initialize').length > 0 }))
  on('/initialize', () => done({}))
  on('/insight-context', () => done({ insight: { id: 7, chat_id: 'tea', title: 'On tea' } }))
  expect((await chat.continueInsight({ insightId: '7' })).status).toBe('intro')
  await chat.initializeAgent()
  expect(asked('/initialize')[0]!.parameters).toMatchObject({
    entry_source: 'insight_detail',
    entry_insight_id: '7',
  })
  expect([chat.insightCard?.title, followupReturnId(), asked('/onboarding')]).toEqual(['On tea', '', []])
  await chat.sendMessage('Why?')
  expect(asked('/responses')[0]!.parameters.insight_id).toBe('7')
})

test('a new name stays when an older answer comes late', async () => {
  const { chat, on } = openReadyChat()
  let answer = (_: ReturnType<typeof done>) => {}
  on('/settings', ({ method }) =>
    method === 'GET' ? new Promise((resolve) => (answer = resolve)) : done({ agent_name: 'Mona' }),
  )
  const reading = chat.refreshSettings()
  await chat.updateSettings({ agent_name: 'Mona' })
  answer(done({ agent_name: 'Former' }))
  await reading
  expect(chat.agentName).toBe('Mona')
})
