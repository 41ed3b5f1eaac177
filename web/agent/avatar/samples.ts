/**
 * The drawn shapes as points that lie equally far apart. Measuring a path is slow: all at once would stall
 * the page, so they are measured one by one, and kept.
 */
import { BODIES } from './artwork'
import { RING_POINTS, solid } from './outline'
import { alignedWith, pointsFrom, withPositiveArea, type Points } from './points'
import { STATES } from './states'
import { svgElement } from './svg'

export const BODY_POINTS = 140
export const STROKE_POINTS = 64

/** Of an open path both ends are taken; a closed one doesn't repeat its start. */
function sample(d: string, count: number, isClosed: boolean): Points {
  const drawing = svgElement('svg', { width: 0, height: 0, 'aria-hidden': 'true' }, document.body)
  drawing.style.position = 'absolute'
  const path = svgElement('path', { d }, drawing)
  try {
    const step = path.getTotalLength() / (isClosed ? count : count - 1)
    return pointsFrom(count, (index) => {
      const { x, y } = path.getPointAtLength(step * index)
      return [x, y]
    })
  } finally {
    drawing.remove()
  }
}

function oncePerPath<Shape>(measure: (d: string) => Shape): (d: string) => Shape {
  const measured = new Map<string, Shape>()
  return (d) => measured.get(d) ?? measured.set(d, measure(d)).get(d)!
}

/** All bodies begin where the bubble does, so that between any two each point has a short way. */
export const bodySamples = oncePerPath((d): Points => {
  const ring = withPositiveArea(sample(d, BODY_POINTS, true))
  return d === BODIES.bubble ? ring : alignedWith(ring, bodySamples(BODIES.bubble))
})

export const strokeSamples = oncePerPath((d) => sample(d, STROKE_POINTS, false))

export const blobSamples = oncePerPath((d) => solid(sample(d, RING_POINTS, true)))

const PAUSE_MS = 50

/** Measures the shapes before a morph needs them, with a pause after each. Answers a function that ends it. */
export function measureAhead(): () => void {
  const steps = Object.values(STATES).flatMap(({ body, slots }) => [
    () => bodySamples(BODIES[body]),
    ...Object.values(slots).flatMap((spec) =>
      'd' in spec ? () => (spec.kind === 'blob' ? blobSamples : strokeSamples)(spec.d) : [],
    ),
  ])
  const timer = setInterval(() => {
    try {
      steps.shift()?.()
    } catch {
      // A page that can't measure paths still draws an avatar that keeps its state.
      steps.length = 0
    }
    if (steps.length === 0) clearInterval(timer)
  }, PAUSE_MS)
  return () => clearInterval(timer)
}
