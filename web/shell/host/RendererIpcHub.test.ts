// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import type { MainEnvelope, MainEnvelopes } from '@common/host/messages'
import type { User } from '@common/service/answer'
import { createServices, eventBus, usePageServices } from '@web/services'
import { createScriptedHost, createTestPage, SimulatedBrowser } from '@web/services/testing'
import { createPageStore, useRootStore } from '@web/store'
import { startRendererIpcHub } from './RendererIpcHub'

let host: ReturnType<typeof createScriptedHost>
const say = (type: keyof MainEnvelopes, data?: string) =>
  host.push('main-process-messages', { type, data } as MainEnvelope)

// A new host for each test starts with nothing in `sent`. The timers are fake because the handler
// of `sync` emits only after 500 ms.
beforeEach(() => {
  vi.useFakeTimers()
  host = createScriptedHost('desktop')
  const window = new SimulatedBrowser().openWindow({ host })
  usePageServices(createServices(window, createTestPage()))
  createApp({}).use(createPageStore(window.storage))
})

test('the host learns who is signed in, and when they leave', async () => {
  const root = useRootStore()
  root.setMe({ id: 1, language: 'zh-TW' } as User)
  const stop = startRendererIpcHub()
  // The spelling comes first because its watcher is immediate. The watcher of the user is not, so
  // `appUser` appears once, from the direct call.
  expect(host.sent.map(({ channel }) => channel)).toEqual([
    'setSpellChecking',
    'handled-messages',
    'deep-link:ready',
    'appLanguageChange',
    'appDarkModeToggle',
    'appUser',
    'hotkey-change',
    'appEnvConfig',
  ])
  // Cut to two letters: "zh-TW" is told as "zh".
  expect(host.sent[3]?.payload).toBe('zh')
  root.me = null
  // The watcher of `root.me` runs with the next flush, not with the assignment.
  await nextTick()
  expect(host.sent.at(-1)).toEqual({ channel: 'appUser', payload: '' })
  stop()
  expect(host.sent.slice(-2).map(({ channel }) => channel)).toEqual(['deep-link:detach', 'handled-messages'])
})

test('messages of the host act once, however often the home page was left and opened', () => {
  const syncs: string[] = []
  const opened: string[] = []
  eventBus.on('sync-memo', (reason) => syncs.push(reason))
  eventBus.on('open-memo', ({ memo_id }) => opened.push(memo_id))
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Started and stopped at once. If `stop` left the first listener behind, each message below
  // would act twice.
  startRendererIpcHub()()
  startRendererIpcHub()

  say('sync')
  say('openMemo', 'a')
  say('open-feedback')
  vi.runAllTimers()
  expect([syncs, opened]).toEqual([['ipc-manual-sync'], ['a']])
})

test('the app locks when its window is left, if the user wants that', () => {
  const root = useRootStore()
  vi.spyOn(console, 'info').mockImplementation(() => {})
  startRendererIpcHub()
  // Nothing unlocks between the rounds, so the code that locks has to come last.
  for (const [code, lock] of [
    ['-1', 0],
    ['5', 0],
    ['0', 1],
  ] as const) {
    root.setPasswordCode(code)
    say('lock-on-window-leave')
    expect(root.lock).toBe(lock)
  }
})

test('a memo that another window opens while the app is locked waits for the unlocking', async () => {
  const root = useRootStore()
  const opened: string[] = []
  eventBus.on('open-memo', ({ memo_id }) => opened.push(memo_id))
  vi.spyOn(console, 'info').mockImplementation(() => {})
  root.setMe({ id: 1 } as User)
  startRendererIpcHub()
  root.setLock(1)
  say('openMemo', 'a')
  // Only one message can wait, so this one takes the place of "a".
  say('openMemo', 'b')
  // The watcher of the lock fires here while the page is still locked. It takes "b" out, and
  // `handle` puts it back to wait, so locking itself loses nothing.
  await nextTick()
  expect(opened).toEqual([])
  root.setLock(0)
  await nextTick()
  expect(opened).toEqual(['b'])
})
