/*
 * Checks the limits of the panel's size and place against large and small windows.
 */
import { expect, test } from 'vitest'
import { clampPanelPosition, clampPanelSize } from './geometry'

const size = (width: number, height: number) => ({ width, height })

// A window 800 high leaves 800 - 48 = 752. In one of 380 by 400 the room of 332 by 352 wins over
// the least size.
test.each([
  [size(1000, 1000), size(1280, 800), size(560, 752)],
  [size(10, 10), size(1280, 800), size(340, 420)],
  [size(400, 640), size(380, 400), size(332, 352)],
])('a panel of %o in a window of %o is %o', (wanted, window, shown) => {
  expect(clampPanelSize(wanted, window)).toEqual(shown)
})

// The farthest place is 1280 - 400 - 8 = 872 and 800 - 640 - 8 = 152.
test.each([
  [{ left: 5000, top: 5000 }, size(1280, 800), { left: 872, top: 152 }],
  [{ left: -20, top: 30.4 }, size(1280, 800), { left: 8, top: 30 }],
  [{ left: 100, top: 100 }, size(300, 300), { left: 8, top: 8 }],
])('a panel at %o in a window of %o keeps its header within reach', (wanted, window, shown) => {
  expect(clampPanelPosition(wanted, size(400, 640), window)).toEqual(shown)
})
