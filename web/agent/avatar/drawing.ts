/** The avatar's elements in the page. It draws what it is given, and knows nothing of time. */
import { ATTACHMENTS, disc, SLOTS, THEMES, type AttachmentName, type Slot, type Theme } from './artwork'
import type { Offsets } from './idle'
import { AT_REST, transformOf, type Offset } from './offset'
import { diagonalOf, pathOf, pointAt, signedArea, type Point } from './points'
import type { Geometry } from './slotMorph'
import { THINNEST_VISIBLE, type AvatarState, type SlotSpec, type StrokeSpec } from './states'
import { svgElement, write } from './svg'

export const ATTACHMENT_NAMES = Object.keys(ATTACHMENTS) as AttachmentName[]

const WHITE = '#fff'
const CENTRE: Point = [20, 20]
/**
 * An attachment of this size or less is taken out of the display.
 */
const HIDDEN_UP_TO = 0.003
/**
 * From here on the scale is dropped, so a settled attachment needs no transform of its own.
 */
const FULL_SIZE_FROM = 0.9995
/**
 * In square units of the drawing: a hole of 0.1 by 0.1 has an area of 0.01 and is left out.
 */
const SMALLEST_HOLE = 0.02
/** Half the length of the stroke whose round caps make a dot. */
const DOT = 0.03

/**
 * url(#id) is looked up in the whole document, so two avatars with one id would share a gradient,
 * and with it a theme.
 */
let gradientCount = 0

/**
 * Builds its elements once and afterwards only changes their attributes. Their order in the page
 * decides what covers what: most attachments, the body, the dot, then the white features.
 */
export class AvatarDrawing {
  readonly element = svgElement('svg', { viewBox: '0 0 40 40', fill: 'none', 'aria-hidden': 'true' })
  private readonly stops: SVGStopElement[]
  private readonly root: SVGGElement
  private readonly body: SVGPathElement
  /**
   * Empty only until the constructor has filled in every name; the same holds for the slots.
   */
  private readonly attachments = {} as Record<AttachmentName, SVGPathElement>
  private readonly slots = {} as Record<Slot, SVGPathElement>

  constructor() {
    const { element } = this
    Object.assign(element.style, { display: 'block', overflow: 'visible' })
    const id = `kovra-avatar-grad-${++gradientCount}`
    const line = { x1: 3.33348, y1: 3.33358, x2: 36.6663, y2: 36.6668 }
    // userSpaceOnUse measures the gradient in the drawing's units, so body and attachments share
    // one run of colour instead of each starting its own.
    const gradient = svgElement('linearGradient', { id, gradientUnits: 'userSpaceOnUse', ...line }, element)
    this.stops = [0, 0.5, 1].map((offset) => svgElement('stop', { offset }, gradient))
    this.root = svgElement('g', {}, element)
    const fill = `url(#${id})`
    for (const name of ATTACHMENT_NAMES)
      this.attachments[name] = svgElement(
        'path',
        { d: ATTACHMENTS[name].d, fill, display: 'none' },
        this.root,
      )
    this.body = svgElement('path', { fill })
    // Puts the body over the attachments made before the dot. One listed after the dot in
    // ATTACHMENTS would lie in front of the body.
    this.attachments.dot.before(this.body)
    const features = svgElement('g', { 'stroke-linecap': 'round', 'stroke-linejoin': 'round' }, this.root)
    // Under the nonzero rule a hole is cut only where its outline runs in the opposite direction
    // to the outer one.
    for (const slot of SLOTS) this.slots[slot] = svgElement('path', { 'fill-rule': 'nonzero' }, features)
  }

  colour(theme: Theme): void {
    this.stops.forEach((stop, index) => write(stop, { 'stop-color': THEMES[theme][index]! }))
  }

  resize(size: number | string): void {
    this.element.style.width = this.element.style.height = typeof size === 'number' ? `${size}px` : size
  }

  drawPulse(offset: Partial<Offset> | null): void {
    // Applied to the root, so the whole figure moves as one; null ends the pulse.
    write(this.root, { transform: offset && transformOf({ ...AT_REST, ...offset }, CENTRE) })
  }

  drawBody(d: string): void {
    write(this.body, { d })
  }

  /** `size` runs from 0 to 1. */
  drawAttachment(name: AttachmentName, size: number, { anchors }: AvatarState, offsets: Offsets): void {
    if (size <= HIDDEN_UP_TO) return write(this.attachments[name], { display: 'none' })
    const { origin, slave } = ATTACHMENTS[name]
    // Uses the same offset and anchor as the carried slot, so that a plate and its mark stay
    // together.
    const carried = slave && transformOf(offsets[slave], anchors[slave])
    const grown = size < FULL_SIZE_FROM && transformOf({ ...AT_REST, scaleX: size, scaleY: size }, origin)
    write(this.attachments[name], {
      display: null,
      transform: [carried, grown].filter(Boolean).join(' ') || null,
    })
  }

  /** Draws the slot as its state has it, unless it is on its way there. */
  drawSlot(slot: Slot, { slots, anchors }: AvatarState, offset: Offset, onItsWay: Geometry | null): void {
    // The offset's opacity counts only for a slot at rest; one on its way brings its own in the
    // geometry.
    write(this.slots[slot], onItsWay ? movingLook(onItsWay) : stillLook(slots[slot], offset.opacity))
    write(this.slots[slot], { transform: transformOf(offset, anchors[slot]) })
  }
}

const stillLook = (spec: SlotSpec, opacity: number | null) =>
  spec.kind === 'blob'
    ? fillLook(spec.d, opacity ?? spec.op, spec.strokePad)
    : strokeLook(pathOfSpec(spec), spec.w)

function movingLook(geometry: Geometry) {
  if (geometry.kind === 'stroke') {
    const { points, isClosed, w } = geometry
    // A stroke shrunk to almost nothing takes the form of a still point, so arriving at one
    // changes nothing visible.
    return strokeLook(diagonalOf(points) < DOT ? dotAt(pointAt(points, 0)) : pathOf(points, isClosed), w)
  }
  const { outer, hole, opacity, outline } = geometry
  // The sign of the area only tells the direction, hence the absolute value.
  const cutOut = Math.abs(signedArea(hole)) > SMALLEST_HOLE ? pathOf(hole, true) : ''
  return fillLook(pathOf(outer, true) + cutOut, opacity, outline)
}

/**
 * The round caps do the work: at a width of 4 this line of 0.06 looks like a disc 4 wide and 4.06
 * high.
 */
const dotAt = ([x, y]: Point): string => pathOf(Float64Array.of(x, y - DOT, x, y + DOT), false)

function pathOfSpec(spec: StrokeSpec): string {
  switch (spec.kind) {
    case 'line':
      return pathOf(Float64Array.of(...spec.a, ...spec.b), false)
    case 'point':
      return dotAt(spec.at)
    case 'circle':
      return disc(spec.c, spec.r)
    case 'stroke':
      return spec.d
  }
}

/**
 * Names the same attributes as fillLook, unused ones as null, because a slot can change between
 * stroke and fill and would otherwise keep old values.
 */
const strokeLook = (d: string, width: number) => ({
  d: width < THINNEST_VISIBLE ? '' : d,
  fill: 'none',
  'fill-opacity': null,
  stroke: WHITE,
  'stroke-width': width.toFixed(3),
  'stroke-opacity': null,
})

function fillLook(d: string, opacity: number, outline: number) {
  // Goes to fill and outline alike, so a blob at 0.5 gets '0.500' on both and no solid rim.
  const sheer = opacity < 0.999 ? opacity.toFixed(3) : null
  const isOutlined = outline > THINNEST_VISIBLE
  return {
    d,
    fill: WHITE,
    'fill-opacity': sheer,
    stroke: isOutlined ? WHITE : 'none',
    'stroke-width': isOutlined ? outline.toFixed(3) : null,
    'stroke-opacity': isOutlined ? sheer : null,
  }
}
