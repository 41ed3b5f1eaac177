/*
 * Checks the geometry of slot morphs without a page. The shapes are lines, circles, points and a
 * ring built from a circle, none of which needs a path measured in the DOM. They go through
 * `outlineOf` or `morphBetween`, and areas, points and opacities are compared with values worked
 * out by hand.
 */
import { expect, test } from 'vitest'
import { outlineOf, RING_POINTS, solid } from './outline'
import { circleAround, distanceOf, pointAt, signedArea } from './points'
import { geometryAt, geometryOf, morphBetween, type FillGeometry, type StrokeGeometry } from './slotMorph'
import type { StrokeSpec } from './states'

const stroke = (spec: StrokeSpec) => geometryOf(spec) as StrokeGeometry
const eye = stroke({ kind: 'line', a: [15, 17], b: [15, 20], w: 4 })
const lens = stroke({ kind: 'circle', c: [16, 21], r: 5, w: 2 })
const hidden = stroke({ kind: 'point', at: [21, 19], w: 0 })
const dimKey: FillGeometry = {
  kind: 'fill',
  ...solid(circleAround([20, 19], 2, RING_POINTS)),
  opacity: 0.5,
  outline: 0,
}

// The line is 3 long and 4 wide: a 12 rectangle plus two half discs of radius 2. The circle's
// edges lie at radii 6 and 4, and the hole counts as negative.
test.each([
  ['a line with its round caps', eye, 12 + 4 * Math.PI, 0],
  ['a circle with a real hole', lens, 36 * Math.PI, -16 * Math.PI],
  ['a hidden point as a tiny disc', hidden, 0.03 ** 2 * Math.PI, 0],
])('the outline covers %s', (_, shape, outerArea, holeArea) => {
  const { outer, hole } = outlineOf(shape)
  expect(signedArea(outer) / outerArea).toBeCloseTo(1, 1)
  expect(signedArea(hole)).toBeCloseTo(holeArea, 0)
})

test('points take the short way: a line is not turned over, and a ring not spun', () => {
  const flipped = morphBetween(eye, stroke({ kind: 'line', a: [15, 20], b: [15, 17], w: 2 }))
  const halfway = geometryAt(flipped, 0.5) as StrokeGeometry
  // The target was reversed to match, so point 0 stays put while the width goes from 4 to 2.
  expect([pointAt(halfway.points, 0), halfway.w]).toEqual([[15, 17], 3])

  const { from, to } = morphBetween(eye, dimKey) as { from: FillGeometry; to: FillGeometry }
  expect(distanceOf(from.outer, to.outer)).toBeLessThan(distanceOf(from.outer, dimKey.outer))
})

test('a key fades from an eye, but grows from nothing in its own opacity', () => {
  expect(geometryAt(morphBetween(eye, dimKey), 0.5)).toMatchObject({ kind: 'fill', opacity: 0.75 })
  expect(geometryAt(morphBetween(hidden, dimKey), 0)).toMatchObject({ opacity: 0.5 })
  expect(geometryAt(morphBetween(dimKey, hidden), 1)).toMatchObject({ opacity: 0.5 })
})
