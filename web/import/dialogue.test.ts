// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { isAnyImportRunning, runAlone } from './dialogue'

vi.mock('@web/services', async (original) => ({
  ...(await original<object>()),
  environment: { locks: { hold: (_name: string, step: () => unknown) => Promise.resolve().then(step) } },
}))

test('the buttons of an import wait from the first press of a double click on, until it has ended', async () => {
  const hasEnded = runAlone(async () => {})
  expect(isAnyImportRunning.value).toBe(true)
  await hasEnded
  expect(isAnyImportRunning.value).toBe(false)
})
