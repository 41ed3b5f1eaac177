// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest'
import { cleanPage, mount, press, settle } from '../testing/mount'
import Sheet from './Sheet.vue'
import SheetItem from './SheetItem.vue'

afterEach(cleanPage)

// The sheets stand in the order they were mounted. 'alike' has its zIndex as text, which must rank
// equal to the number 3200, so that the later mount decides. The counts add up from press to
// press, and the fourth press finds nothing left to close.
test('Escape closes the highest sheet; of two alike the later one', async () => {
  const low = await mount(Sheet, { show: true, zIndex: 3010 })
  const high = await mount(Sheet, { show: true, zIndex: 3200 })
  const alike = await mount(Sheet, { show: true, zIndex: '3200' })
  const closed = () => [low, high, alike].map(({ emitted }) => emitted.close?.length ?? 0)
  for (const expected of [
    [0, 0, 1],
    [0, 1, 1],
    [1, 1, 1],
    [1, 1, 1],
  ]) {
    await press('Escape')
    expect(closed()).toEqual(expected)
  }
})

// Only a plain or promised false, or an error, holds the sheet open. Giving nothing lets it close,
// so a handler without a return value does not block it.
test.each([
  ['false', () => false, false],
  ['a promise of false', async () => false, false],
  ['an error', () => Promise.reject(new Error('?')), false],
  ['nothing', () => undefined, true],
])('a beforeClose that gives %s decides whether the sheet closes', async (_, beforeClose, closes) => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const { emitted, unmount } = await mount(Sheet, { show: true, beforeClose })
  await press('Escape')
  expect(!!emitted.close).toBe(closes)
  // In three of the four cases the sheet is still open here, and it has to go before the next case
  // presses Escape.
  unmount()
  warn.mockRestore()
})

test('the owner closes it without asking, once, and may open it again', async () => {
  const beforeClose = vi.fn()
  const { emitted, props } = await mount(Sheet, { show: true, beforeClose })
  props.show = false
  await settle()
  // 'closed' comes later than 'close', so it is waited for. Closing by the owner is still told by
  // one 'close', but beforeClose is not asked.
  await vi.waitFor(() => expect(emitted.closed).toHaveLength(1))
  expect(emitted.close).toHaveLength(1)
  expect(beforeClose).not.toHaveBeenCalled()
  props.show = true
  await settle()
  // The first 'opened' came from the mount, the second from showing it again.
  expect(emitted.opened).toHaveLength(2)
})

test('a sheet that may not be closed by keys stays, and so does the one below', async () => {
  const below = await mount(Sheet, { show: true, zIndex: 10 })
  const top = await mount(Sheet, { show: true, zIndex: 20, escapeToClose: false })
  await press('Escape')
  // The top sheet uses up the key without closing. Handing it down would close a sheet that the
  // user cannot reach.
  expect([below.emitted.close, top.emitted.close]).toEqual([undefined, undefined])
  below.unmount()
  top.unmount()
})

test('closing a page takes the memo out of the address, and keeps the router’s place in the history', async () => {
  history.replaceState({ position: 3 }, '', '/?memo_id=7&tag=a#/mine')
  const { emitted, place } = await mount(SheetItem, { title: '设置' })
  place.querySelector<HTMLElement>('.sheet-item-close')!.click()
  expect(emitted.close).toHaveLength(1)
  expect(location.href).toMatch(/\/\?tag=a#\/mine$/)
  // Only memo_id goes: the other query field, the hash and the state object stay. Replacing the
  // address with an empty state would lose the position.
  expect(history.state).toEqual({ position: 3 })
})

test('a page has one way out: a cross, or an arrow in its place, or none', async () => {
  const controls = async (props: object) => {
    const { place } = await mount(SheetItem, { ...props })
    return [...place.querySelectorAll('button')].map(
      (button) => button.textContent?.trim() || button.ariaLabel,
    )
  }
  expect(await controls({ title: '设置', rightButton: { label: '保存' } })).toEqual(['保存', '关闭'])
  expect(await controls({ showLeftArrow: true })).toEqual(['返回'])
  expect(await controls({ hideClose: true })).toEqual([])
})
