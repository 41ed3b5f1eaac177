// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { done, openScriptedChat } from '../testing/scriptedAgent'
import { useInboxRefresh } from './useInboxRefresh'

vi.mock('@web/shell/ai', () => ({ isAiEnabled: () => true, handleAiDisabledApiError() {} }))

const MINUTE = 60_000

/** A view that knows of a reminder in three minutes. `ring` brings its conversation. */
async function openWithReminder() {
  const scripted = openScriptedChat()
  const { chat, on, clock } = scripted
  const due = new Date(clock.now() + 3 * MINUTE).toISOString()
  const told = { conversation_id: 'c2', last_response_id: 'r2', updated_at: due, unread: true }
  on('/cron-tasks', () => done({ tasks: [{ status: 'active', schedule_type: 'once', schedule_expr: due }] }))
  on('/sessions', () => done({ sessions: [{ conversation_id: 'c1' }] }))
  effectScope().run(() => useInboxRefresh({ worksWhileHidden: true }))
  await chat.refreshSessions()
  const ring = () =>
    on('/sessions', ({ parameters }) => done({ sessions: parameters.channel === 'cron' ? [told] : [] }))
  return { ...scripted, ring }
}

test('a reminder is asked for when it is due, also in a hidden window, and however late it comes', async () => {
  const { chat, on, asked, clock, ring } = await openWithReminder()
  await clock.advance(3 * MINUTE)
  const before = asked('/sessions').length

  await clock.advance(8000)
  expect(asked('/sessions').length).toBeGreaterThan(before)
  ring()
  on('/cron-tasks', () => done({ tasks: [] }))
  await clock.advance(8000)
  expect(chat.notification?.conversation_id).toBe('c2')
  const after = asked('/sessions').length
  await clock.advance(5 * MINUTE)
  expect(asked('/sessions')).toHaveLength(after)
})

test('a reminder that rings between the questions for lists and for tasks is told at once', async () => {
  const { chat, on, clock, ring } = await openWithReminder()
  on('/cron-tasks', () => {
    ring()
    return done({ tasks: [] })
  })
  await clock.advance(3 * MINUTE + 2000)
  expect(chat.notification?.conversation_id).toBe('c2')
})

test('a reminder that was due while the device slept is asked for soon after it wakes', async () => {
  const { chat, on, asked, clock } = openScriptedChat()
  const due = new Date(clock.now() + 9 * MINUTE).toISOString()
  on('/cron-tasks', () => done({ tasks: [{ status: 'active', schedule_type: 'once', schedule_expr: due }] }))
  on('/sessions', () => done({ sessions: [] }))
  effectScope().run(() => useInboxRefresh({ worksWhileHidden: true }))
  await chat.refreshSessions()
  await clock.advance(0)
  const before = asked('/sessions').length
  // The clock went on, the timers did not.
  const now = clock.now.bind(clock)
  vi.spyOn(clock, 'now').mockImplementation(() => now() + 8 * 60 * MINUTE)
  await clock.advance(MINUTE)
  expect(asked('/sessions').length).toBeGreaterThan(before)
})

test('an answer that no view follows is told soon after its end', async () => {
  const { chat, on, clock } = openScriptedChat()
  const session = { conversation_id: 'c1', active_response_id: 'r1', last_response_id: 'r1' }
  on('/sessions', ({ parameters }) => done({ sessions: parameters.channel === 'api' ? [session] : [] }))
  effectScope().run(() => useInboxRefresh())
  await chat.refreshSessions()
  await clock.advance(MINUTE)
  const ended = { ...session, active_response_id: null, unread: true }
  on('/sessions', ({ parameters }) =>
    done({
      sessions:
        parameters.channel === 'api' ? [{ ...ended, updated_at: new Date(clock.now()).toISOString() }] : [],
    }),
  )
  await clock.advance(10_000)
  expect(chat.notification?.conversation_id).toBe('c1')
})

test('a view that leaves while it asks does not ask again', async () => {
  const { on, asked, clock } = openScriptedChat()
  on(
    '/sessions',
    () => new Promise((resolve) => clock.setTimeout(() => resolve(done({ sessions: [] })), 1000)),
  )
  const view = effectScope()
  view.run(() => useInboxRefresh())
  await clock.advance(10 * MINUTE)
  const before = asked('/sessions').length
  expect(before).toBeGreaterThan(0)
  view.stop()
  await clock.advance(30 * MINUTE)
  expect(asked('/sessions')).toHaveLength(before)
})
