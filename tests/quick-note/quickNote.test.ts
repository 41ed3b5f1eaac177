/** Writing a memo in the quick-note window of the real client, with real keys. */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startDesktop, type TestDesktop } from '../support/desktop'
import { startTestService, type TestService } from '../support/service'

const ANA = 'ana@example.org'

let service: TestService
let desktop: TestDesktop

const key = (...keys: string[]) => desktop.display.command('xdotool', 'key', ...keys)
const type = (text: string) => desktop.display.command('xdotool', 'type', '--delay', '5', text)
const isOpen = (isWanted: boolean) =>
  desktop.window('quick-note', ({ state }) => state.isVisible === isWanted && state.isFocused === isWanted)
const memosInList = async () =>
  (await desktop.page()).run(() => document.querySelector('.home-scroller')?.textContent ?? '')
const serviceMemos = async () => (await service.memos(ANA)).map(({ content }) => content)

beforeAll(async () => {
  service = await startTestService()
  await service.addAccount({ email: ANA, name: 'Ana' })
  desktop = await startDesktop({ service })
  const { access_token } = await service.signIn(ANA)
  const page = await desktop.page()
  await page.run(
    (token) => window.location.replace(`/index.html?token=${encodeURIComponent(token)}`),
    access_token,
  )
  await desktop.window('quick-note')
  await desktop.page(/#\/tray/)
})

afterAll(async () => {
  await desktop?.stop()
  await service?.close()
})

test('a note written over another program stands in the main window, and reaches the service', async () => {
  await key('ctrl+shift+n')
  await isOpen(true)
  await type('buy milk')
  await desktop.screenshot('/tmp/w/qn-1.png')
  await key('ctrl+Return')
  await isOpen(false)
  await expect.poll(memosInList).toContain('buy milk')
  await expect.poll(serviceMemos).toEqual(['<p>buy milk</p>'])
})
