/*
 * Pins the plain view's zoom in pixels for a world unit, by running a rule on a two-dot model and
 * a square camera.
 */
import { expect, test } from 'vitest'
import { buildMapModel } from '../mapModel'
import { Camera } from './camera'
import { plainZoom } from './zoomRules'

/** A square view on dots that span `span` world units. */
function plainView(side: number, span: number, isMobile = false) {
  // The model gets no spread and so falls back to 8, which makes `span / 8` map units span `span`
  // world units.
  const points = [0, span / 8].map((at) => ({ memo_id: 1, slug: 'a', date: '', x: at, y: at }))
  const camera = Object.assign(new Camera(), { width: side, height: side })
  const rule = plainZoom(camera, buildMapModel({ points }), isMobile)
  return { camera, rule, scaleAt: (zoom: number) => (rule.limited(zoom) * rule.baseScale()) / 8 }
}

test.each([
  { side: 400, span: 400, first: 1.4 },
  { side: 1200, span: 600, first: 2.2 },
  { side: 400, span: 4000, first: 1 },
  { side: 400, span: 0, first: 4 },
  { side: 400, span: 800, isMobile: true, first: 0.55 },
])('the plain view starts a little closer than it fits: %o', ({ side, span, isMobile, first }) => {
  expect(plainView(side, span, isMobile).scaleAt(1)).toBeCloseTo(first)
})

test('the plain view zooms by equal steps, between 0.3 and 4', () => {
  const { camera, rule, scaleAt } = plainView(400, 400)
  const zooms = [rule.stepped(1), rule.wheeled(100, false), rule.wheeled(100, true), rule.wheeled(900, true)]
  expect(zooms.map((zoom) => scaleAt(zoom).toFixed(2))).toEqual(['1.55', '1.10', '0.90', '0.30'])
  // One step from 3.9 would reach 4.05, so the limit cuts it to 4.
  camera.zoom = 3.9 / 1.4
  expect(scaleAt(rule.stepped(1))).toBeCloseTo(4)
})
