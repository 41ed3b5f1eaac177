import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { openClientAs, serviceWith } from '../support/nativeJourney'
import { until } from '../support/processes'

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
