// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { done, openScriptedChat } from '../testing/scriptedAgent'
import { isSessionUnread } from './unread'

test.each([
  ['a chat', { channel: 'api' }, undefined, false],
  ['a reminder', { channel: 'cron' }, undefined, true],
  ['a marked answer', { unread: true }, 'response:r9', false],
  ['an answer with an older form of mark', { unread: true }, '1700000000000:r9', false],
  ['an answer after the marked one', { unread: true }, 'response:r8', true],
])('whether %s is unread', (_, fields, mark, isUnread) => {
  expect(isSessionUnread({ conversation_id: 'c1', last_response_id: 'r9', ...fields }, { c1: mark })).toBe(
    isUnread,
  )
})

async function withReminder() {
  const opened = openScriptedChat()
  const { on, clock } = opened
  await clock.advance(1000)
  const time = new Date(clock.now()).toISOString()
  const sessions = [{ conversation_id: 'c1', last_response_id: 'r1', updated_at: time }]
  on('/sessions', ({ parameters }) => done(parameters.channel === 'cron' ? { sessions } : {}))
  on('/app/status', () =>
    done({ latest_unread_response: { conversation_id: 'c1', preview: 'Tea time', completed_at: time } }),
  )
  on('/sessions/c1', () => done({ last_response_id: 'r1' }))
  on('/sessions/c1/read', () => done({}))
  await opened.chat.refreshSessions()
  await clock.advance(0)
  return opened
}

test('a reminder is announced once, also over a restart, and keeps its dot', async () => {
  const { chat, clock, openWindow } = await withReminder()
  expect(chat.notification?.preview).toBe('Tea time')
  await clock.advance(10_000)
  expect(chat.notification).toBeNull()
  chat.revealNotification()
  await clock.advance(60_000)
  expect(chat.notification?.preview).toBe('Tea time')

  const restarted = openWindow()
  await restarted.refreshSessions()
  await clock.advance(0)
  expect([restarted.notification, restarted.hasUnseenSessions]).toEqual([null, true])
  restarted.acknowledgeInbox('reminders')
  expect([restarted.hasUnseenCronSessions, restarted.sessionUnread(restarted.cronSessions[0]!)]).toEqual([
    false,
    true,
  ])
})

test('reading it ends the banner and the dot, and the service is told once', async () => {
  const { chat, asked } = await withReminder()
  await chat.selectSession('c1')
  await chat.markCurrentSessionRead()
  expect(asked('/sessions/c1/read')).toHaveLength(0)
  chat.setChatVisible(true)
  await Promise.all([chat.markCurrentSessionRead(), chat.markCurrentSessionRead()])
  expect([chat.notification, chat.hasUnseenSessions, asked('/sessions/c1/read').length]).toEqual([
    null,
    false,
    1,
  ])
})

test('every window calls the agent by its new name', async () => {
  const { chat, on, openWindow } = openScriptedChat()
  on('/settings', ({ parameters }) => done(parameters))
  const other = openWindow()
  await other.updateSettings({ agent_name: 'Mo' })
  expect(chat.agentName).toBe('Mo')
})
