/** What the avatar looks like in each of its states. */
import { DRAWN, roundedBox, type AttachmentName, type Body, type Slot } from './artwork'
import type { Point } from './points'

export type StrokeSpec =
  | { kind: 'line'; a: Point; b: Point; w: number }
  | { kind: 'point'; at: Point; w: number }
  | { kind: 'circle'; c: Point; r: number; w: number }
  | { kind: 'stroke'; d: string; w: number }

export interface BlobSpec {
  kind: 'blob'
  d: string
  op: number
  /** The width of a white outline. */
  strokePad: number
}

export type SlotSpec = StrokeSpec | BlobSpec

export type IdleKind =
  'blink' | 'wink' | 'joy' | 'bounce' | 'scan' | 'sparklePop' | 'typing' | 'ponder' | 'snooze' | 'jolt'

export interface AvatarState {
  body: Body
  attach: readonly AttachmentName[]
  slots: Readonly<Record<Slot, SlotSpec>>
  /** About these points the slots turn and swell. */
  anchors: Readonly<Record<Slot, Point>>
  /** The slots that follow the pointer. */
  gaze: readonly Slot[]
  idle: IdleKind
}

/** A thinner stroke is not drawn. */
export const THINNEST_VISIBLE = 0.02

const line = (a: Point, b: Point, w: number): SlotSpec => ({ kind: 'line', a, b, w })
const point = (at: Point, w: number): SlotSpec => ({ kind: 'point', at, w })
const stroke = (d: string): SlotSpec => ({ kind: 'stroke', d, w: 3 })
const blob = (d: string, { op = 1, strokePad = 0 } = {}): SlotSpec => ({ kind: 'blob', d, op, strokePad })
const key = (x: number, y: number, op: number): SlotSpec => blob(roundedBox(x, y, 4, 4, 1.5), { op })

const ANCHORS: AvatarState['anchors'] = {
  A: [15, 18.5],
  B: [25, 18.5],
  C: [21, 19],
  D: [31, 10.5],
  E: [31.5, 18],
  F: [26, 26],
}

/** Two open eyes; the other slots wait, hidden, where they will mostly appear. */
const FACE: AvatarState['slots'] = {
  A: line([15, 17], [15, 20], 4),
  B: line([25, 17], [25, 20], 4),
  C: point(ANCHORS.C, 0),
  D: point(ANCHORS.D, 0),
  E: point(ANCHORS.E, 0),
  F: point(ANCHORS.F, 0),
}

const EYES = ['A', 'B'] as const

type Differences = Partial<Pick<AvatarState, 'body' | 'attach' | 'gaze'>> & {
  slots?: Partial<AvatarState['slots']>
  anchors?: Partial<AvatarState['anchors']>
}

const state = (
  idle: IdleKind,
  { body = 'bubble', attach = [], gaze = [], slots, anchors }: Differences,
): AvatarState => ({
  idle,
  body,
  attach,
  gaze,
  slots: { ...FACE, ...slots },
  anchors: { ...ANCHORS, ...anchors },
})

export const STATES = {
  default: state('blink', { gaze: EYES }),
  default2: state('wink', {
    slots: { A: stroke(DRAWN.winkingEye), B: line([26, 17], [26, 20], 3) },
    anchors: { A: [15.55, 18.49], B: [26, 18.5] },
    gaze: EYES,
  }),
  default3: state('joy', {
    slots: { A: stroke(DRAWN.smilingLeftEye), B: stroke(DRAWN.smilingRightEye) },
    anchors: { A: [13.55, 18.49], B: [26.61, 18.49] },
    gaze: EYES,
  }),
  thinking: state('bounce', {
    body: 'flower',
    attach: ['dot'],
    slots: { A: point([14, 19], 4), B: point([28, 19], 4), C: point([21, 19], 4) },
    anchors: { A: [14, 19], B: [28, 19] },
  }),
  searching: state('scan', {
    body: 'page',
    attach: ['back'],
    slots: {
      A: { kind: 'circle', c: [16.3333, 21.3333], r: 5.3334, w: 3 },
      B: line([20.1067, 25.1067], [23, 28], 3),
    },
    anchors: { A: [16.3333, 21.3333], B: [21.5533, 26.5533] },
  }),
  operating: state('sparklePop', {
    slots: { A: blob(DRAWN.sparkle), B: blob(DRAWN.sparkle) },
    anchors: { A: [20, 20], B: [20, 20] },
  }),
  speaking: state('typing', {
    body: 'keyboard',
    slots: {
      A: key(10, 17, 1),
      C: key(18, 17, 0.5),
      B: key(26, 17, 1),
      E: key(10, 25, 0.5),
      D: key(18, 25, 1),
      F: key(26, 25, 0.5),
    },
    anchors: { A: [12, 19], B: [28, 19], C: [20, 19], D: [20, 27], E: [12, 27], F: [28, 27] },
  }),
  question: state('ponder', {
    attach: ['qBloom'],
    slots: { D: blob(DRAWN.questionHook, { strokePad: 1 }), E: blob(DRAWN.questionDot, { strokePad: 1 }) },
    anchors: { D: [32.07, 17.07], E: [32.07, 17.07] },
    gaze: EYES,
  }),
  error: state('snooze', {
    attach: ['zPlate'],
    slots: { A: stroke(DRAWN.sleepingLeftEye), B: stroke(DRAWN.sleepingRightEye), D: stroke(DRAWN.letterZ) },
    anchors: { A: [14.84, 23.81], B: [28.84, 23.81], D: [31, 10] },
  }),
  surprise: state('jolt', {
    attach: ['bangCol'],
    slots: {
      A: line([12, 15], [12, 18], 4),
      B: line([22, 15], [22, 18], 4),
      D: blob(DRAWN.bangBar),
      E: blob(DRAWN.bangDot),
    },
    anchors: { A: [12, 16.5], B: [22, 16.5], D: [31.5, 10], E: [31.5, 21.5] },
    gaze: EYES,
  }),
}

export type StateName = keyof typeof STATES

/** Null for a name that is no state. */
export function stateNamed(name: string): StateName | null {
  if (name === 'talking') return 'default2'
  return Object.hasOwn(STATES, name) ? (name as StateName) : null
}
