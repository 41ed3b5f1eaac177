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
  const answer = await page.run(
    () =>
      new Promise((resolve) => {
        document.addEventListener('kovra:from-bridge', (event) => {
          const message = JSON.parse((event as CustomEvent<string>).detail) as { kind: string }
          if (message.kind === 'answer') resolve(message)
        })
        const question = { kind: 'request', question: -1, channel: 'get-network-status' }
        document.dispatchEvent(new CustomEvent('kovra:to-bridge', { detail: JSON.stringify(question) }))
      }),
  )
  expect(answer).toEqual({ kind: 'answer', question: -1, value: true })
  expect(await desktop.display.command('wmctrl', '-l')).toContain('kovra')
})
