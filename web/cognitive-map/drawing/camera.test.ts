/*
 * Checks that groundAt, hold and project agree, by moving a place from one pixel to another and
 * projecting it again.
 */
import { expect, test } from 'vitest'
import { Camera } from './camera'

// With a lift of 0, bearing and pitch have no effect; a zoom of 12 also covers the eye drawing
// back.
test.each([
  { lift: 0, bearing: 1, pitch01: 1, zoom: 0.3 },
  { lift: 1, bearing: 0, pitch01: 0.5, zoom: 1 },
  { lift: 1, bearing: -2.5, pitch01: 1, zoom: 12 },
])('the place that a drag holds stays under the pointer: %o', (view) => {
  const camera = Object.assign(new Camera(), { width: 1200, height: 800, baseScale: 7 }, view)
  const place = camera.groundAt({ x: 100, y: 700 })
  camera.hold(place, { x: 900, y: 50 })
  expect(camera.project(place)).toEqual({ x: expect.closeTo(900) as number, y: expect.closeTo(50) as number })
})
