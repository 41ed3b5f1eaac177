// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { kit, snackbarService } from '@web/kit'
import { ApiClient, createServices, usePageServices } from '@web/services'
import { ScriptedService, SimulatedBrowser } from '@web/services/testing'
import { createPageStore, useRootStore, type UserSetting } from '@web/store'
import { createTranslations, usePageTranslations } from '../i18n'
import { createPageState } from '../pageState'
import { isAiEnabled, passAiGate, resetAiDisabledPopupSession, setAiMasterSwitch } from './index'

/**
 * `stored` is what the service answers as the user's settings, `saved` collects what the page
 * posts. The handlers read both when called, so a test may still set `stored` after the setup.
 */
let service: ScriptedService
let stored: UserSetting[]
let saved: unknown[]
const notice = vi.spyOn(snackbarService, 'show')

beforeEach(async () => {
  stored = []
  saved = []
  service = new ScriptedService({
    '/api/v1/user_setting/mine': () => ({ code: 0, data: stored }),
    '/api/v1/user_setting/': ({ parameters: { type, value } }) => {
      saved.push({ type, value })
      return { code: 0, data: { type, value } }
    },
  })
  const window = new SimulatedBrowser({ fetch: service.fetch }).openWindow()
  const translations = await createTranslations('en')
  createApp({}).use(createPageStore(window.storage)).use(translations).use(kit)
  usePageTranslations(translations)
  usePageServices(createServices(window, createPageState()))
  // The flag that the notice was shown lives in its module and outlasts a test. Without this
  // reset, only the first test to show the notice would see it.
  resetAiDisabledPopupSession()
  notice.mockReset().mockReturnValue('')
})
// A dialog left on the body would be counted by the next test, whose `press` waits for exactly
// one.
afterEach(() => void (document.body.innerHTML = ''))

const dialogs = () => document.querySelectorAll('[role=dialog]')
async function press(words: string) {
  // The dialog comes only after the settings have loaded and its component has been imported, so
  // it is polled for, with ample time for the import.
  await expect.poll(() => dialogs().length, { timeout: 30_000 }).toBe(1)
  const buttons = [...document.querySelectorAll('button')]
  buttons.find((button) => button.textContent?.trim() === words)!.click()
}

test.each([
  ['Not now', false, []],
  ['Use now', true, [{ type: 1013, value: '1' }]],
])('three entries at once share one dialog and its answer: %s', async (words, mayGo, sent) => {
  // All three calls are made before any can finish, so they meet in the shared promises for
  // settings and consent. One save in `saved` for three answers proves it.
  const entries = Promise.all([passAiGate(), passAiGate(), passAiGate()].map(async (answer) => answer))
  await press(words)
  expect(await entries).toEqual([mayGo, mayGo, mayGo])
  expect(saved).toEqual(sent)
  // `toBe(true)` would fail on a promise: with the consent in the store, the gate has to answer at
  // once.
  if (mayGo) expect(passAiGate()).toBe(true)
})

test('a consent that the service did not take lets nobody pass', async () => {
  // `askAndSave` logs a failed save and answers false instead of throwing, so the log is muted
  // here.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  service.endpoints['/api/v1/user_setting/'] = () => ({ code: -1, message: 'No' })
  const entry = passAiGate()
  await press('Use now')
  expect(await entry).toBe(false)
  expect(useRootStore().aiAgreementConfirmed).toBe(false)
})

test('the switch comes before the consent, also in a page that has no settings yet, and is told once', async () => {
  stored = [{ type: 1014, value: '0' }]
  // The store is still empty, so the first call gets past the switch, loads the settings and finds
  // it off on the second look. The next call knows already and answers without a promise. Neither
  // reaches the dialog, and the single entry expected below means one notice for both.
  expect(await passAiGate()).toBe(false)
  expect(passAiGate()).toBe(false)
  expect(dialogs()).toHaveLength(0)
  expect(notice.mock.calls).toMatchObject([[{ message: 'AI features are turned off' }]])
})

test('page and user learn from a refusal that AI was switched off elsewhere', async () => {
  stored = [{ type: 1014, value: '0' }]
  service.endpoints['/api/v1/think'] = () => ({ code: -33, message: 'Off' })
  await ApiClient.get('/think')
  // The page starts out believing that AI is on. The refusal makes it reload the settings, and the
  // notice follows only when they have arrived, so both are polled for.
  await expect.poll(isAiEnabled).toBe(false)
  await expect.poll(() => notice.mock.calls).toMatchObject([[{ message: 'AI features are turned off' }]])
})

test('changes of the switch share one request, and only "1" means on', async () => {
  // `true` becomes "true", which is not "1", so "0" is sent. The second call finds that change on
  // its way and gets its outcome, and its own 1 is never sent. Once that has settled, the same 1
  // goes through.
  const outcomes = await Promise.all([setAiMasterSwitch(true), setAiMasterSwitch(1)])
  expect(saved).toEqual([{ type: 1014, value: '0' }])
  expect(outcomes).toEqual([saved[0], saved[0]])
  await setAiMasterSwitch(1)
  expect(isAiEnabled()).toBe(true)
})

test('after a change that got no answer, the switch shows what the service has', async () => {
  service.endpoints['/api/v1/user_setting/'] = () => {
    // The service takes the change and then the answer is lost. The call must reject, yet the
    // reload before it does so brings in the "0".
    stored = [{ type: 1014, value: '0' }]
    throw new TypeError('Failed to fetch')
  }
  await expect(setAiMasterSwitch('0')).rejects.toThrow()
  expect(isAiEnabled()).toBe(false)
})
