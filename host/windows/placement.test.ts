/*
 * Checks the placement rules on plain rectangles, against a made-up desktop of two displays side
 * by side, the right one primary, each with a 30-pixel strip at its top taken.
 */
import { expect, test } from 'vitest'
import type { Display } from '../platform/desktop'
import { clampToWorkArea, ensureVisibleBounds, isWithinReach } from './placement'

const display = (x: number, isPrimary: boolean): Display => ({
  bounds: { x, y: 0, width: 1000, height: 800 },
  workArea: { x, y: 30, width: 1000, height: 770 },
  scale: 1,
  isPrimary,
})
const desktop = { displays: () => [display(0, false), display(1000, true)] }
const at = (x: number, y: number, width = 400, height = 300) => ({ x, y, width, height })

test('a window on one display stays; any other is centred on the primary one in its own size', () => {
  expect(ensureVisibleBounds(desktop, at(600, 0))).toEqual(at(600, 0))
  // It would end at 1100, across both displays, so it is centred: x is 1000 + 300, y is 30 + 235.
  expect(ensureVisibleBounds(desktop, at(700, 100))).toEqual(at(1300, 265))
  expect(ensureVisibleBounds(desktop, at(5000, 0, 1200))).toEqual(at(900, 265, 1200))
})

test('a window is moved and shrunk into the free part of the display that shows most of it', () => {
  expect(clampToWorkArea(desktop, at(-50, 700))).toEqual(at(0, 500))
  expect(clampToWorkArea(desktop, at(900, 0))).toEqual(at(1000, 30))
  // Both displays show equally much of it, and the stable sort keeps the first one ahead.
  expect(clampToWorkArea(desktop, at(0, 0, 3000, 3000))).toEqual(at(0, 30, 1000, 770))
  expect(clampToWorkArea(desktop, at(9000, 9000))).toEqual(at(1600, 500))
})

test('a window is within reach while its top edge can be taken hold of', () => {
  expect(isWithinReach(desktop, at(-250, 100))).toBe(true)
  expect(isWithinReach(desktop, at(-350, 100))).toBe(false)
  expect(isWithinReach(desktop, at(3000, 100))).toBe(false)
  // Its lower 100 pixels show, but the top edge doesn't.
  expect(isWithinReach(desktop, at(100, -200))).toBe(false)
})
