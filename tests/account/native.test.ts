/** The lock and the hotkeys in the real client, with real keys. */
import { expect, test } from 'vitest'
import { openClientAs, serviceWith } from '../support/nativeJourney'
import { until } from '../support/processes'

/**
 * The password is used twice: for the account on the service, and typed with real keys to open the
 * lock.
 */
const ANA = { email: 'ana@mail.example', name: 'Ana', password: 'secret1' }

/**
 * Seeds one memo and returns once its word shows and the main window has the focus, so that keys
 * pressed on the display next go to that window. The helpers ask for the page anew at each call
 * and therefore still work after a restart.
 */
async function openClient() {
  const service = await serviceWith(ANA)
  await service.addMemos(ANA.email, [{ content: '<p>quokka</p>' }])
  const { desktop } = await openClientAs(service, ANA.email)
  // A page that can't be read just now counts as empty text, so that a wait goes on instead of
  // failing.
  const text = async () => (await (await desktop.page()).text('body').catch(() => '')) ?? ''
  const shows = (words: string) => until(words, async () => (await text()).includes(words))
  /** Presses the last button of that name, once it is there. */
  const press = (name: string) =>
    until(name, async () =>
      (await desktop.page()).run((name) => {
        // This runs inside the page, so the name comes in as an argument. A label need only begin
        // with the name, and false means that the wait tries again.
        const button = [...document.querySelectorAll('button')].findLast(
          (candidate) =>
            candidate.textContent.trim().startsWith(name) || candidate.ariaLabel?.startsWith(name),
        )
        button?.click()
        return Boolean(button)
      }, name),
    )
  await shows('quokka')
  await desktop.window('main', ({ state }) => state.isFocused)
  return { desktop, text, shows, press }
}

test('the lock outlasts a kill, leads to a new password, and opens with the old one', async () => {
  const { desktop, text, shows, press } = await openClient()
  await desktop.display.press('ctrl+shift+l')
  await shows('请输入账号密码')
  await press('忘记密码')
  await shows('获取验证码')
  await (await desktop.page()).click('.account-ways a')
  await shows('请输入账号密码')

  // A kill leaves the client no chance to store anything on its way out, so the lock must have
  // been kept before.
  await desktop.client.stop('SIGKILL')
  await desktop.restart()
  await shows('请输入账号密码')
  // Asked after the lock shows, since an unreadable page would also be without the word.
  expect(await text()).not.toContain('quokka')
  await desktop.window('main', ({ state }) => state.isFocused)
  await desktop.display.type(ANA.password)
  await desktop.display.press('Return')
  await shows('quokka')
}, 240_000)

test('a key that works everywhere rests while a new one is pressed, and then gives way to it', async () => {
  const { desktop, shows, press } = await openClient()
  const noteWindow = (isVisible: boolean) =>
    desktop.window('quick-note', ({ state }) => state.isVisible === isVisible)
  await desktop.page(/#\/tray/)
  for (const name of ['Ana', '设置', '快捷键', '新建笔记窗口']) await press(name)
  await shows('现在按下快捷键')
  // The host answers in order: it has let go of its keys by then.
  await (await desktop.page()).askHost('get-refused-hotkeys')
  // This combination is taken. Capturing goes on after the refusal, so the next keys are pressed
  // without starting it again.
  await desktop.display.press('ctrl+shift+o')
  await shows('快捷键已被绑定')
  await desktop.display.press('ctrl+alt+m')
  await shows('Ctrl+Alt+M')
  expect(await (await desktop.page()).askHost('get-refused-hotkeys')).toEqual([])

  // Were the old key still there, the new one would close the window again.
  await desktop.display.press('ctrl+shift+n', 'ctrl+alt+m')
  await noteWindow(true)
  await press('通用')
  for (const name of ['外观', '深色']) await press(name)
  // The note is a page of its own, picked by its address, and must take on the theme chosen in the
  // main window.
  const note = await desktop.page(/#\/tray/)
  await until('a dark note window', () => note.run(() => document.documentElement.dataset.theme === 'dark'))
}, 240_000)
