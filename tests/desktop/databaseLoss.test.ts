import { readdirSync, readFileSync, statSync, truncateSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { signInDesktop } from '../support/desktop'
import { choose, openClientAs, serviceWith } from '../support/nativeJourney'
import { until } from '../support/processes'
import type { Page } from '../support/webDriver'

const ANA = 'ana@example.org'
const EDITOR = '.memo-list-editor [contenteditable=true]'

/** The process behind the databases of the client that runs in this home folder. */
function databaseProcess(home: string): number {
  const read = (pid: string, name: string) => {
    try {
      return readFileSync(`/proc/${pid}/${name}`, 'utf8')
    } catch {
      return ''
    }
  }
  const found = readdirSync('/proc').find(
    (pid) => read(pid, 'cmdline').includes('WebKitNetworkProcess') && read(pid, 'environ').includes(home),
  )
  return Number(found)
}

test('when the process behind the databases dies, the windows recover by themselves, and nothing typed is lost', async () => {
  const service = await serviceWith({ email: ANA })
  const { desktop, page } = await openClientAs(service, ANA)
  const { display } = desktop
  const notes = async () => (await service.memos(ANA)).map(({ content }) => content)
  await until('the editor', () => page.run((editor) => !!document.querySelector(editor), EDITOR))
  await desktop.page(/#\/tray/)
  await page.click(EDITOR)
  await display.type('one ')
  process.kill(databaseProcess(display.home), 'SIGKILL')
  await display.type('two')
  // The driver of the pages is gone with that process, so only keys and the service can tell.
  await until('the first note', async () => {
    await display.press('ctrl+Return')
    return (await notes()).length > 0
  })
  await display.press('ctrl+shift+n')
  await desktop.window('quick-note', ({ state }) => state.isVisible && state.isFocused)
  await display.type('three')
  await until('the second note', async () => {
    await display.press('ctrl+Return')
    return (await notes()).length > 1
  })
  expect(await notes()).toEqual(['<p>one two</p>', '<p>three</p>'])
}, 240_000)

test('whoever signs out of a client whose database is damaged has the notes again after signing in', async () => {
  const service = await serviceWith({ email: ANA })
  const memos = Array.from({ length: 2000 }, () => ({ content: `<p>${'buy milk '.repeat(100)}</p>` }))
  await service.addMemos(ANA, memos)
  const { desktop, page } = await openClientAs(service, ANA)
  const shows = (page: Page, text: string) =>
    until(`"${text}"`, () => page.run((text) => !!document.body?.innerText.includes(text), text))
  await shows(page, 'buy milk')
  const folder = join(desktop.display.home, '.local/share/kovra/pages/databases')
  const database = await until('a database of some size', () =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .map((path) => join(folder, path))
      .find((path) => path.endsWith('IndexedDB.sqlite3') && statSync(path).size > 3_000_000),
  )
  await desktop.client.stop()
  truncateSync(database, 1_000_000)
  await desktop.restart()
  const damaged = await desktop.page()
  await shows(damaged, '未能读取笔记')
  await damaged.click('.user-menu-trigger')
  await choose(damaged, '退出')
  await choose(damaged, '强制退出')
  await shows(damaged, '忘记密码')
  await shows(await signInDesktop(desktop, service, ANA), 'buy milk')
}, 240_000)
