/*
 * Checks the geometry of menus with plain numbers, without a page. One window of 1280 by 800 and
 * one menu of 240 by 200 serve nearly all cases, so each expected place follows from the trigger
 * and the gap and margin of 8.
 */
import { expect, test } from 'vitest'
import { type Box, type MenuPlacement, placeMenu, placeSubmenu } from './placeMenu'

const viewport = { width: 1280, top: 0, bottom: 800 }
const menu = { width: 240, height: 200 }
const button = (left: number, top: number): Box => ({ left, top, width: 100, height: 30 })

// For the trigger at 300, 300 the top is 300 + 30 + 8 = 338. At 680 only 90 are left below, less
// than 200 + 24, so the menu goes above: 680 - 200 - 8 = 472. At 1170 it would pass the right
// edge, so its end meets the trigger's: 1270 - 240 = 1030.
test.each<[string, MenuPlacement, Box, number, number]>([
  ['below, at the start', 'bottom-start', button(300, 300), 300, 338],
  ['below, at the end', 'bottom-end', button(300, 300), 160, 338],
  ['below, in the middle', 'bottom', button(300, 300), 230, 338],
  ['above where there is no room below', 'bottom-start', button(300, 680), 300, 472],
  ['at the left where there is no room at the right', 'right-start', button(1100, 300), 852, 300],
  ['its end at the end of a trigger by the edge', 'bottom-start', button(1170, 300), 1030, 338],
  ['at the margin when the trigger is too far out', 'bottom-end', button(-60, 300), 8, 338],
])('a menu stands %s', (_, placement, trigger, left, top) => {
  expect(placeMenu(placement, trigger, menu, viewport)).toMatchObject({ left, top })
})

test('a menu higher than the window starts at its top; one above its trigger grows from below', () => {
  expect(placeMenu('bottom-start', button(300, 300), { width: 240, height: 900 }, viewport).top).toBe(8)
  const above = placeMenu('bottom-start', button(300, 680), menu, viewport)
  expect(above.isAbove).toBe(true)
  expect(above.origin).toMatch(/ 100%$/)
})

// A row at 948 leaves 100 at its right, under the 260 needed, so the menu goes to -(240 + 8). A
// row at 700 is low: 36 - 200 - 4 = -168 lets the menu end near the row's bottom.
test('a submenu opens at the right, or at the left where the right has no room', () => {
  const window = { width: 1280, height: 800 }
  const row = (left: number, top = 100) => ({ left, top, width: 232, height: 36 })
  expect(placeSubmenu(row(300), menu, window)).toEqual({ left: 240, top: -4 })
  expect(placeSubmenu(row(948), menu, window)).toEqual({ left: -248, top: -4 })
  expect(placeSubmenu(row(300, 700), menu, window).top).toBe(-168)
})
