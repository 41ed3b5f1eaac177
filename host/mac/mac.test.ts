/*
 * Drives the macOS features through a simulated desktop and clock, from a key press, page command
 * or request to what windows, menus, files and answers then show. Each test opens its own
 * signed-in client, and `pass` lets simulated time go by, which the delayed refresh of the widget
 * waits for. The notes cases replace `runAppleScript`, so the parser and the failure messages run
 * on prepared output.
 */
import { existsSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { openSignedIn, pass, useSimulatedTime } from '../testing/signedInClient'
import { temporaryFolder } from '../testing/temporaryFolder'

useSimulatedTime()

test('Command+H hides the windows in sight, and coming back shows exactly those', async () => {
  const { desktop, main } = await openSignedIn({ system: 'mac' })
  const mac = desktop.mac!
  await pass(1000)
  main.command('pin-memo-to-desk', { slug: 'a' })
  const [note, pinned] = [desktop.window('quick-note'), desktop.window('pinned-memo')]
  pinned.command('show-memo-window', { height: 300 })
  main.loseFocus()
  main.setFullScreen(true)
  await pass()
  // A focused window reads 'front', any other its visibility, so one list shows both.
  const seen = () => [main, note, pinned].map(({ state }) => (state.isFocused ? 'front' : state.isVisible))

  // With Shift held the modifiers join to 'command,shift', so the shortcut leaves this key alone.
  // The next press is taken, capital or not.
  expect(mac.press({ key: 'h', isRepeat: false, modifiers: ['command', 'shift'] })).toBe(true)
  expect(mac.press({ key: 'H', isRepeat: false, modifiers: ['command'] })).toBe(false)
  await pass()
  // Activation brings nothing back while the system still counts the application as hidden.
  desktop.activate()
  expect([seen(), main.state.isFullScreen]).toEqual([[false, false, false], false])
  mac.setHidden(false)
  // The quick note was not in sight before, so it stays away. The pinned memo is the one that
  // comes back with the focus.
  expect(seen()).toEqual([true, false, 'front'])
})

test('only macOS offers to look the selection up', async () => {
  const labels = async (system: 'mac' | 'linux') => {
    const { main } = await openSignedIn({ system })
    main.openContextMenu({ selectedText: ' green\ntea ' })
    // The lines between groups have no label and drop out.
    return main.popUp!.items.flatMap(({ label }) => label ?? [])
  }
  expect([await labels('mac'), await labels('linux')]).toEqual([['查找"green tea"', '复制'], ['复制']])
})

test("the widget's session is the user's alone, is refreshed once for quick changes, and leaves with them", async () => {
  const widgets = { applicationDataFolder: temporaryFolder(), reloadAllTimelines: vi.fn() }
  const { main } = await openSignedIn({ system: 'mac', widgets })
  const file = join(widgets.applicationDataFolder, 'kovra/widget/session.json')
  const session = { accessToken: 'second', userId: 7, apiEnv: 'dev', language: 'zh-CN' }
  main.command('mac-widget:session', { accessToken: 'first' })
  main.command('mac-widget:session', session)
  await pass(800)
  // The same session gives the same text, so this neither writes nor starts a second refresh.
  main.command('mac-widget:session', session)
  await pass(800)
  expect(JSON.parse(readFileSync(file, 'utf8'))).toMatchObject({
    accessToken: 'second',
    apiBase: 'https://service.example/api/v1',
    userId: '7',
    language: '',
  })
  // The mask drops the file type from the mode and leaves the permissions.
  expect([statSync(file).mode & 0o777, widgets.reloadAllTimelines.mock.calls.length]).toEqual([0o600, 1])
  main.command('mac-widget:session', null)
  expect(existsSync(file)).toBe(false)
})

// The list that is cut off ends in `}}` like a whole one, but those braces belong to a text
// without a closing quote.
test.each([
  [
    'quotes, braces and line breaks',
    String.raw`{{|id|:"1", title:"A \"b\", |id|:c", body:"x}, {y\\\nz${'\n'}end"}, {|id|:"2", |title|:""}}`,
    {
      count: 2,
      notes: [
        { id: '1', title: 'A "b", |id|:c', body: 'x}, {y\\\nz\nend' },
        { id: '2', title: '' },
      ],
    },
  ],
  ['no notes', '{}\n', { status: 'success', count: 0, notes: [] }],
  ['a list that is cut off', '{{|id|:"1", body:"x}}', { status: 'error', message: '解析备忘录内容失败' }],
  ['a refusal', new Error('permission denied'), { message: '访问备忘录被拒绝，请在系统偏好设置中允许访问' }],
  ['no answer in time', new Error('timeout'), { message: 'AppleScript 执行超时' }],
])('reading the notes of a Mac: %s', async (_, printed, answer) => {
  const { desktop, main } = await openSignedIn({ system: 'mac' })
  desktop.mac!.runAppleScript = () =>
    printed instanceof Error ? Promise.reject(printed) : Promise.resolve(printed)
  expect(await main.request('sync-apple-notes')).toMatchObject(answer)
})

test('on Linux the notes are unavailable', async () => {
  const { main } = await openSignedIn()
  expect(await main.request('sync-apple-notes', {})).toMatchObject({ status: 'error', error: 'unavailable' })
})
