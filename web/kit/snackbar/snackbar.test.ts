// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openLink } from '@web/services/page/platform'
import { cleanPage, mount, press, settle } from '../testing/mount'
import { messageNotifier } from './messageNotifier'
import Snackbar from './Snackbar.vue'
import SnackbarProvider from './SnackbarProvider.vue'
import { snackbarProviderState, useSnackbar } from './snackbarService'

// Vitest lifts this above the imports, so the service gets the fake and no link is really opened.
vi.mock('@web/services/page/platform', () => ({ openLink: vi.fn() }))

const { show, update, hide, hideAll } = useSnackbar()
/**
 * The state object is kept, not its list: the service replaces the list at each change, and a copy
 * taken here would go stale.
 */
const { snackbars: state, onAnimationComplete } = snackbarProviderState
const onScreen = () => state.snackbars.map(({ message }) => message).join()

beforeEach(() => vi.useFakeTimers())
// The service and the notifier keep their state in the module, across tests. hideAll ends what is
// shown or waiting, but not the notifier's memory of a text; the 5000 ms outlast its 3000, and
// must pass before the real clock returns.
afterEach(() => {
  cleanPage()
  hideAll()
  vi.advanceTimersByTime(5000)
  vi.useRealTimers()
})

// In the first case taking the link out leaves '，。' at the end, which is cut off too. In the
// second the blank in front stays, since only the end is trimmed, and the scheme may be in
// capitals. The third target is not http or https, so nothing changes.
test.each([
  ['The way out becomes the button', '已导出，[打开](https://a.example/x)。', '已导出', '打开'],
  ['A second link keeps its words', '[一](http://a.example) 与 [二](HTTPS://b.example)', ' 与 二', '一'],
  ['Other targets stay as they are', '见 [帮助](/help)', '见 [帮助](/help)', undefined],
])('%s', (_, message, text, buttonText) => {
  vi.mocked(openLink).mockClear()
  show(message)
  expect(state.snackbars[0]).toMatchObject({ message: text })
  expect(state.snackbars[0]?.buttonText).toBe(buttonText)
  state.snackbars[0]?.onButtonClick?.()
  expect(openLink).toHaveBeenCalledTimes(buttonText ? 1 : 0)
})

test('a snackbar hides itself, unless it has no duration', () => {
  show('a')
  vi.advanceTimersByTime(2999)
  expect(onScreen()).toBe('a')
  vi.advanceTimersByTime(1)
  expect(onScreen()).toBe('')
  // Zero is kept as a duration, not replaced by the default, and starts no timer.
  show({ message: 'b', duration: 0 })
  vi.advanceTimersByTime(100_000)
  expect(onScreen()).toBe('b')
})

test('of several in a row the last comes, once the first has left; each tells that it goes once', () => {
  const closed: string[] = []
  const showNamed = (message: string) => show({ message, onClose: () => closed.push(message) })
  showNamed('first')
  showNamed('second')
  showNamed('third')
  // 'second' was replaced while it waited. It never came on screen, so its onClose is not called.
  expect([onScreen(), closed]).toEqual(['', ['first']])
  onAnimationComplete('leave')
  // One more in the moment between the two is the newest, and wins.
  showNamed('fourth')
  vi.advanceTimersByTime(50)
  expect(onScreen()).toBe('fourth')
  vi.advanceTimersByTime(3000)
  expect([onScreen(), closed]).toEqual(['', ['first', 'fourth']])
})

test('a leave that nobody reports holds the next one up for half a second at most', () => {
  show('a')
  show('b')
  // The limit of 450 ms and the pause of 50 after it make 500.
  vi.advanceTimersByTime(499)
  expect(onScreen()).toBe('')
  vi.advanceTimersByTime(1)
  expect(onScreen()).toBe('b')
})

test('a snackbar is changed or taken back by its id, also while it waits', () => {
  show('a')
  const waiting = show('b')
  expect(update(waiting, { message: 'c' })).toBe(true)
  // Ids count from 1, so this one never exists.
  expect(update('snackbar-0', { message: 'x' })).toBe(false)
  hide(waiting)
  onAnimationComplete('leave')
  // The pause still runs out, finds nothing waiting and ends the wait.
  vi.advanceTimersByTime(1000)
  expect(onScreen()).toBe('')
})

test('the same notice is shown once in three seconds, as an error or a success', () => {
  const log = vi.spyOn(console, 'log').mockReturnValue()
  messageNotifier.showMessage('离线', 'error')
  // With the screen emptied, a repeat that got through would be seen. It is dropped before the log
  // as well, which is why two lines are logged for three calls.
  hideAll()
  messageNotifier.showMessage('离线', 'error')
  expect(onScreen()).toBe('')
  vi.advanceTimersByTime(3000)
  // Every type but 'error' is shown as a success; the log keeps the type that was given.
  messageNotifier.showMessage('离线', 'warning')
  expect(state.snackbars[0]).toMatchObject({ message: '离线', type: 'success' })
  expect(log.mock.calls).toEqual([['[error] 离线'], ['[warning] 离线']])
  log.mockRestore()
})

test('Tab leads to the button of a snackbar, which waits for its user, and back', async () => {
  await mount(SnackbarProvider, {})
  const [text, control] = ['input', 'button'].map((name) =>
    document.body.appendChild(document.createElement(name)),
  )
  const act = vi.fn()
  show({ message: 'deleted', buttonText: 'undo', onButtonClick: act })
  await settle()
  text!.focus()
  await press('Tab', text)
  // In a text field Tab is left alone; from a button it leads into the snackbar.
  expect(document.activeElement).toBe(text)
  control!.focus()
  await press('Tab', control)
  // The focus inside has cleared the hide timer, so far more than 3000 ms change nothing.
  vi.advanceTimersByTime(100_000)
  expect(onScreen()).toBe('deleted')
  const undo = document.activeElement as HTMLElement
  expect(undo.textContent).toContain('undo')
  undo.click()
  expect(act).toHaveBeenCalledOnce()
  expect([onScreen(), document.activeElement]).toEqual(['', control])
})

test('a snackbar of its owner hides itself after its full time, and then tells', async () => {
  const { emitted, props } = await mount(Snackbar, { message: 'a', actionText: 'undo', show: true })
  const bar = () => document.querySelector('.snackbar-alone')
  vi.advanceTimersByTime(2000)
  // Hidden after 2000 ms and shown again, it must start from the full 3000; with the old rest it
  // would go after 1000.
  props.show = false
  await settle()
  props.show = true
  await settle()
  vi.advanceTimersByTime(2999)
  bar()!.querySelector('button')!.click()
  await settle()
  // Pressing the action does not hide it.
  expect(bar()!.className).toContain('show')
  vi.advanceTimersByTime(1)
  expect(emitted.close).toBeUndefined()
  // 'close' is told only after the way out, 150 ms later, and just once: hiding by the owner
  // emitted none.
  vi.advanceTimersByTime(150)
  await settle()
  expect(bar()).toBeNull()
  expect(emitted).toEqual({ action: [[]], close: [[]], 'animation-complete': [[]] })
})
