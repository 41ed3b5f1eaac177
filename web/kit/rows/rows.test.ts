// @vitest-environment jsdom
import { h } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import { describeChoice, isChosen } from '../choice/dropDownChoice'
import SegmentedControl from '../choice/SegmentedControl.vue'
import { cleanPage, mount } from '../testing/mount'
import FooterNote from './FooterNote.vue'
import GroupHeader from './GroupHeader.vue'
import List from './List.vue'
import MenuCell from './MenuCell.vue'

afterEach(cleanPage)

/**
 * Real buttons in document order, so a test can pick one by its index.
 */
const buttons = (place: Element) => [...place.querySelectorAll<HTMLElement>('button')]

test('a row reports its click with its place; its action, and rows that are off, do not', async () => {
  const Action = () => h('button', 'action')
  const items = [
    null,
    { title: 'a', rightAction: { component: Action } },
    { title: 'still', clickable: false, rightAction: { component: Action, onClick: vi.fn() } },
    { title: 'off', disabled: true },
  ]
  const { place, emitted } = await mount(List, { items })
  for (const button of buttons(place)) button.click()
  for (const row of place.querySelectorAll<HTMLElement>('.list-row')) row.click()
  // The null at the front counts as a place, so 'a' reports 1 and not 0. The disabled row and the
  // one with clickable false add no entry.
  expect(emitted['item-click']).toEqual([
    [items[1], 1],
    [items[1], 1],
  ])
  // The action of 'still' brings its own onClick: that is called with its row and the place 2, and
  // no event is emitted for it.
  expect(emitted['right-action']).toEqual([[items[1]!.rightAction, items[1], 1]])
  expect(items[2]!.rightAction!).toHaveProperty('onClick.mock.calls', [[items[2], 2]])
  // 'a' and 'off' have the chevron: a disabled row keeps it, clickable false takes it away.
  expect(place.querySelectorAll('.list-arrow')).toHaveLength(2)
})

// The current item is another object than the one in the list, so identity cannot decide: 12 and
// '12' have to count as equal. The row without a chat_id must not match.
test('the current row is known by its chat, as number or text', async () => {
  const items = [{ title: 'a', chat_id: '12' }, { title: 'b' }]
  const { place } = await mount(List, { items, currentItem: { title: 'a', chat_id: 12 } })
  expect(place.querySelectorAll('.list-row-current')).toHaveLength(1)
})

test('headers, cells and notes report only what can be pressed', async () => {
  const onClick = vi.fn()
  const header = await mount(GroupHeader, {
    button1: { text: 'a', onClick },
    button2: { text: 'b', onClick, disabled: true },
  })
  for (const button of buttons(header.place)) button.click()
  // Both buttons share one handler, so a single call means that the disabled one added none.
  expect(onClick).toHaveBeenCalledTimes(1)
  expect(Object.keys(header.emitted)).toEqual(['button1-click'])

  const cell = await mount(MenuCell, { text: 'a', disabled: true, divider: 'both' })
  buttons(cell.place)[0]!.click()
  expect(cell.emitted.click).toBeUndefined()
  expect(cell.place.querySelectorAll('hr')).toHaveLength(2)

  const note = await mount(FooterNote, { text: 'a', actionText: 'more' })
  // Pressing the words emits nothing; only the button beside them does.
  note.place.querySelector('p')!.click()
  buttons(note.place)[0]!.click()
  expect(Object.keys(note.emitted)).toEqual(['action-click'])
})

test('a segment is chosen once, by its own kind of value', async () => {
  const items = [{ key: 'a', text: 'A' }, { name: 'b' }, { value: '1', disabled: true }, { value: 1 }]
  const { place, emitted } = await mount(SegmentedControl, { items, value: 'a' })
  expect(buttons(place).map(({ textContent }) => textContent)).toEqual(['A', 'b', '1', '1'])
  for (const button of buttons(place)) button.click()
  // 'a' is chosen already and the text '1' is disabled, so two of the four presses are told. The
  // last gives the number 1: values keep their type.
  expect(emitted.input).toEqual([['b'], [1]])
  expect(emitted.change?.[0]).toEqual(['b', expect.objectContaining({ value: 'b', label: 'b' })])
})

test('a drop-down names the first choices and counts the rest', () => {
  const items = [
    { value: 'x', label: '一' },
    { value: 'y', label: '二' },
  ]
  const look = { maxDisplayCount: 2, separator: ', ' }
  // Two of the four values are named, and 4 - 2 = 2 are counted. 'z' and 'w' have no item, yet
  // they count.
  expect(describeChoice(['x', 'y', 'z', 'w'], items, look)).toBe('一, 二 +2')
  expect(describeChoice([], items, look)).toBe('')
  expect(describeChoice('一', items, look)).toBe('一')
  // A choice matches an item by its label or by its value; a list matches only if it holds the
  // item.
  expect([isChosen('一', items[0]!), isChosen('x', items[0]!), isChosen(['y'], items[0]!)]).toEqual([
    true,
    true,
    false,
  ])
})
