// @vitest-environment jsdom
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { lockOnWindowLeave } from '@web/shell/lock'
import { openDesktopPage } from '../testing/desktopPage'
import { useTouchId } from './useTouchId'

afterEach(() => void vi.useRealTimers())

async function openLock(savedPassword: string) {
  const { host, root } = await openDesktopPage('mac')
  vi.useFakeTimers()
  vi.spyOn(console, 'info').mockReturnValue()
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(true)
  const prompt = vi.fn(() => savedPassword)
  const submit = vi.fn(async () => undefined)
  host.answers['credentials:get'] = prompt
  host.answers['credentials:status'] = () => ({
    platform: 'mac',
    isCredentialPlatform: true,
    hasKeychainModule: true,
    keychainModuleLoadError: '',
    canPromptTouchID: true,
  })
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const touchId = scope.run(() => useTouchId(submit))!
  async function leaveFor(ms: number) {
    hasFocus.mockReturnValue(false)
    window.dispatchEvent(new Event('blur'))
    await vi.advanceTimersByTimeAsync(ms)
    hasFocus.mockReturnValue(true)
    window.dispatchEvent(new Event('focus'))
    await vi.advanceTimersByTimeAsync(1000)
  }
  return { host, root, touchId, prompt, submit, leaveFor }
}

test('a declined prompt comes again only after the window was really away', async () => {
  const { root, touchId, prompt, leaveFor } = await openLock('')
  root.setLock(1)
  await vi.advanceTimersByTimeAsync(1000)
  expect([prompt.mock.calls.length, touchId.isPasswordMissing]).toEqual([1, true])
  await leaveFor(100)
  expect(prompt).toHaveBeenCalledTimes(1)
  await leaveFor(600)
  expect(prompt).toHaveBeenCalledTimes(2)
})

test('a window that locks as it is left prompts when it is back, and takes no password without a prompt', async () => {
  const { host, root, prompt, submit } = await openLock('secret')
  root.setPasswordCode('0')
  lockOnWindowLeave()
  await vi.advanceTimersByTimeAsync(1000)
  expect(prompt).not.toHaveBeenCalled()
  host.push('main-process-messages', { type: 'main-window-show' })
  await vi.advanceTimersByTimeAsync(1000)
  expect(prompt.mock.calls).toEqual([
    [{ account: 'ana@mail.example', requireBiometric: true, requirePrompt: true }],
  ])
  expect(submit.mock.calls).toEqual([['secret']])
})
