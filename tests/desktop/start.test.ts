import { afterAll, beforeAll, expect, test } from 'vitest'
import { startDesktop, type TestDesktop } from '../support/desktop'

let desktop: TestDesktop

beforeAll(async () => {
  desktop = await startDesktop()
})

afterAll(() => desktop?.stop())

test('the client opens a native window, and its page gets answers from the host', async () => {
  const page = await desktop.page()
  expect(await page.address()).toMatch(/^kovra:\/\/\.\/index\.html/)
  expect(await page.askHost('getDisableSystemProxy')).toBe(true)
  expect(await desktop.display.command('wmctrl', '-l')).toContain('kovra')
})
