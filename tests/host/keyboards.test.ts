/** The keys of menus, and those that work everywhere, on the keyboards of people who don't write with an American one. */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { startDesktop, type TestDesktop } from '../support/desktop'
import { until } from '../support/processes'

/** Keys by their codes: a layout changes what they write. Capslock puts the second layout in force while it is down. */
const [CAPSLOCK, W, Z, O] = ['66', '25', '52', '32']

let desktop: TestDesktop

const isShown = async () => {
  const { isVisible, isMinimised } = (await desktop.window('main')).state
  return isVisible && !isMinimised
}
const chooseLayouts = (layouts: string) =>
  desktop.display.command('setxkbmap', layouts, '-option', '', '-option', 'grp:caps_switch')

async function pressInSecondLayout(keys: string): Promise<void> {
  await desktop.display.command('xdotool', 'keydown', CAPSLOCK)
  await desktop.display.press(keys)
  await desktop.display.command('xdotool', 'keyup', CAPSLOCK)
}

beforeAll(async () => {
  desktop = await startDesktop()
})
afterAll(() => desktop?.stop())
beforeEach(async () => {
  await desktop.startAgain()
  await desktop.window('main', ({ state }) => state.isFocused)
})

test('Ctrl+Z undoes and Ctrl+W closes where the keyboard in use has these letters', async () => {
  await chooseLayouts('us,fr')
  const page = await desktop.page()
  await until('a field', () => page.run(() => !!document.querySelector('input')))
  const written = () => page.run(() => document.querySelector('input')!.value)
  await page.click('input')
  await desktop.display.type('quokka')
  await expect.poll(written).toBe('quokka')
  await pressInSecondLayout(`ctrl+${W}`)
  await expect.poll(written).toBe('')
  expect(await isShown()).toBe(true)
  await pressInSecondLayout(`ctrl+${Z}`)
  await until('the window to close', async () => !(await isShown()))
})

test.each(['ru,us', 'ru'])(
  'where Russian is written, the keys of the menus and those for everywhere work: %s',
  async (layouts) => {
    await chooseLayouts(layouts)
    await desktop.display.press(`ctrl+${W}`)
    await until('the window to close', async () => !(await isShown()))
    await desktop.display.press(`ctrl+shift+${O}`)
    await until('the window to come', isShown)
  },
)

test('a key that is held acts once', async () => {
  await chooseLayouts('us')
  const page = await desktop.page()
  await page.run(() => {
    const changes: string[] = []
    document.addEventListener('visibilitychange', () => changes.push(document.visibilityState))
    Object.assign(window, { changes })
  })
  const hold = [
    'keydown',
    'ctrl',
    'keydown',
    'shift',
    'keydown',
    O,
    'sleep',
    '1.2',
    'keyup',
    O,
    'keyup',
    'shift',
    'keyup',
    'ctrl',
  ]
  await desktop.display.command('xdotool', ...hold)
  await until('the window to leave', async () => !(await isShown()))
  await desktop.display.press(`ctrl+shift+${O}`)
  const changes = () => page.run(() => (window as unknown as { changes: string[] }).changes)
  await expect.poll(changes).toEqual(['hidden', 'visible'])
})
