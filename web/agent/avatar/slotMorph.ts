/**
 * How a slot gets from one shape to another: by moving points, never by fading. Two strokes stay strokes on
 * the way; where either end is filled, the other is outlined and both are rings.
 */
import { mix } from './easing'
import { outlineOf, RING_POINTS, type Rings, type Stroke } from './outline'
import {
  alignedWith,
  between,
  circleAround,
  copiesOf,
  distanceOf,
  mixPoints,
  NEARLY_NOTHING,
  pointsFrom,
  reversed,
  signedArea,
  type Points,
} from './points'
import { blobSamples, STROKE_POINTS, strokeSamples } from './samples'
import { THINNEST_VISIBLE, type SlotSpec } from './states'

export interface StrokeGeometry extends Stroke {
  kind: 'stroke'
}

export interface FillGeometry extends Rings {
  kind: 'fill'
  opacity: number
  /** The width of the white outline. */
  outline: number
}

export type Geometry = StrokeGeometry | FillGeometry

export type SlotMorph =
  | { kind: 'stroke'; from: StrokeGeometry; to: StrokeGeometry }
  | { kind: 'fill'; from: FillGeometry; to: FillGeometry }

export function geometryOf(spec: SlotSpec): Geometry {
  if (spec.kind === 'blob')
    return { kind: 'fill', ...blobSamples(spec.d), opacity: spec.op, outline: spec.strokePad }
  const stroke = (points: Points): Geometry => ({
    kind: 'stroke',
    points,
    w: spec.w,
    isClosed: spec.kind === 'circle',
  })
  switch (spec.kind) {
    case 'line':
      return stroke(
        pointsFrom(STROKE_POINTS, (index) => between(spec.a, spec.b, index / (STROKE_POINTS - 1))),
      )
    case 'point':
      return stroke(copiesOf(spec.at, STROKE_POINTS))
    case 'circle':
      return stroke(circleAround(spec.c, spec.r, STROKE_POINTS))
    case 'stroke':
      return stroke(strokeSamples(spec.d))
  }
}

export function morphBetween(from: Geometry, to: Geometry): SlotMorph {
  if (from.kind === 'stroke' && to.kind === 'stroke') return strokeMorph(from, to)
  const [source, target] = [asFill(from), asFill(to)]
  const hasHole = ({ hole }: Rings): boolean => Math.abs(signedArea(hole)) > NEARLY_NOTHING
  // What grows from nothing, or shrinks to it, keeps one opacity all the way.
  const isHidden = (geometry: Geometry): boolean =>
    geometry.kind === 'stroke' && geometry.w < THINNEST_VISIBLE
  return {
    kind: 'fill',
    from: { ...source, opacity: (isHidden(from) ? target : source).opacity },
    to: {
      ...target,
      outer: alignedWith(target.outer, source.outer),
      hole: hasHole(source) && hasHole(target) ? alignedWith(target.hole, source.hole) : target.hole,
      opacity: (isHidden(to) ? source : target).opacity,
    },
  }
}

const asFill = (geometry: Geometry): FillGeometry =>
  geometry.kind === 'fill' ? geometry : { kind: 'fill', ...outlineOf(geometry), opacity: 1, outline: 0 }

function strokeMorph(from: StrokeGeometry, to: StrokeGeometry): SlotMorph {
  return from.isClosed && !to.isClosed
    ? { kind: 'stroke', from: turnedTowards(from, to), to }
    : { kind: 'stroke', from, to: turnedTowards(to, from) }
}

/** The same stroke, in the direction and (if it is closed) from the start that lie nearest to the other. */
function turnedTowards(stroke: StrokeGeometry, other: StrokeGeometry): StrokeGeometry {
  const begun = (points: Points): Points => (stroke.isClosed ? alignedWith(points, other.points) : points)
  const [forwards, backwards] = [begun(stroke.points), begun(reversed(stroke.points))]
  const isBetterBackwards = distanceOf(backwards, other.points) < distanceOf(forwards, other.points)
  return { ...stroke, points: isBetterBackwards ? backwards : forwards }
}

export const newBuffers = () => ({
  points: new Float64Array(2 * STROKE_POINTS),
  outer: new Float64Array(2 * RING_POINTS),
  hole: new Float64Array(2 * RING_POINTS),
})

/** The shape on the way. Its lists are those of `buffers`: it holds until these are used again. */
export function geometryAt(morph: SlotMorph, share: number, buffers = newBuffers()): Geometry {
  if (morph.kind === 'stroke') {
    const { from, to } = morph
    return {
      kind: 'stroke',
      points: mixPoints(from.points, to.points, share, buffers.points),
      w: mix(from.w, to.w, share),
      isClosed: from.isClosed && to.isClosed,
    }
  }
  const { from, to } = morph
  return {
    kind: 'fill',
    outer: mixPoints(from.outer, to.outer, share, buffers.outer),
    hole: mixPoints(from.hole, to.hole, share, buffers.hole),
    opacity: mix(from.opacity, to.opacity, share),
    outline: mix(from.outline, to.outline, share),
  }
}
