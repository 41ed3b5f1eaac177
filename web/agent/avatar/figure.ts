/**
 * The avatar's shape on its way between states. Body, attachments and slots each have a morph of their own, which
 * follows the real time; a new state takes each from where it was last drawn.
 */
import { BODIES, SLOTS, type AttachmentName, type Slot } from './artwork'
import { ATTACHMENT_NAMES, type AvatarDrawing } from './drawing'
import { clamp, easeInCubic, easeInOutCubic, easeOutBack, mix } from './easing'
import type { Offsets } from './idle'
import { mixPoints, pathOf, type Points } from './points'
import { BODY_POINTS, bodySamples } from './samples'
import { geometryAt, geometryOf, morphBetween, newBuffers, type SlotMorph } from './slotMorph'
import type { AvatarState } from './states'

const BODY_MORPH_MS = 280
const SLOT_MORPH_MS = 260
const ATTACHMENT_MS = 260

interface Morph<Way> {
  way: Way
  startedAt: number
  durationMs: number
  /** From 0 to 1. */
  progress: number
}

const recordOf = <Key extends string, Value>(keys: readonly Key[], valueOf: (key: Key) => Value) =>
  Object.fromEntries(keys.map((key) => [key, valueOf(key)])) as Record<Key, Value>

/** Null once it has arrived. */
function advanced<Way>(morph: Morph<Way> | null, now: number): Morph<Way> | null {
  // Progress is written before the test, so a morph whose time has run out is dropped and drawing
  // falls back on the state alone. `morphTo` gives durations of at least 1 ms, so this never
  // divides by zero.
  if (morph) morph.progress = clamp((now - morph.startedAt) / morph.durationMs)
  return morph && morph.progress < 1 ? morph : null
}

export class Figure {
  private body: Morph<{ from: Points; to: Points }> | null = null
  /** The sizes with which they set out. */
  private attachments: Morph<Record<AttachmentName, number>> | null = null
  private slots: Morph<Record<Slot, SlotMorph>> | null = null
  private readonly bodyBuffer = new Float64Array(2 * BODY_POINTS)
  private readonly slotBuffers = newBuffers()

  /** A still avatar just sets the state. */
  constructor(public state: AvatarState) {}

  /** 1 while the slots stand. */
  get slotProgress(): number {
    return this.slots?.progress ?? 1
  }

  get isMorphing(): boolean {
    return (this.body ?? this.attachments ?? this.slots) !== null
  }

  morphTo(next: AvatarState, now: number, speed: number): void {
    const { state, slots } = this
    const morph = <Way>(way: Way, ms: number): Morph<Way> => ({
      way,
      startedAt: now,
      durationMs: Math.max(1, ms / speed),
      progress: 0,
    })

    if (next.body !== state.body) {
      // `movingBody` answers the shared `bodyBuffer`, which each later frame overwrites. Without
      // the copy, the new morph would change its own start while it runs.
      const from = this.movingBody()?.slice() ?? bodySamples(BODIES[state.body])
      this.body = morph({ from, to: bodySamples(BODIES[next.body]) }, BODY_MORPH_MS)
    }
    // Restarts only when an attachment comes or goes. Otherwise a morph under way keeps its clock,
    // since its targets are the same.
    if (ATTACHMENT_NAMES.some((name) => next.attach.includes(name) !== state.attach.includes(name)))
      this.attachments = morph(
        recordOf(ATTACHMENT_NAMES, (name) => this.sizeOf(name)),
        ATTACHMENT_MS,
      )
    // Called without `slotBuffers`, `geometryAt` allocates lists for each slot. The morph keeps
    // them as its start, so shared ones would be overwritten by the next slot or frame.
    const slotMorph = (slot: Slot): SlotMorph =>
      morphBetween(
        slots ? geometryAt(slots.way[slot], easeInOutCubic(slots.progress)) : geometryOf(state.slots[slot]),
        geometryOf(next.slots[slot]),
      )
    // Slots restart on each call, even if their shapes are equal, so `slotProgress` falls back to
    // 0 every time.
    this.slots = morph(recordOf(SLOTS, slotMorph), SLOT_MORPH_MS)
    // Must come last: `sizeOf` takes its target from `this.state`, so an earlier change would let
    // a resting attachment start at its new size.
    this.state = next
  }

  advance(now: number): void {
    this.body = advanced(this.body, now)
    this.attachments = advanced(this.attachments, now)
    this.slots = advanced(this.slots, now)
  }

  draw(drawing: AvatarDrawing, offsets: Offsets): void {
    const { state, slots } = this
    const body = this.movingBody()
    drawing.drawBody(body ? pathOf(body, true) : BODIES[state.body])
    for (const name of ATTACHMENT_NAMES) drawing.drawAttachment(name, this.sizeOf(name), state, offsets)
    for (const slot of SLOTS) {
      // All slots share one set of buffers, so `drawSlot` has to be done with this geometry before
      // the next turn of the loop. It is null when the slots stand.
      const onItsWay = slots && geometryAt(slots.way[slot], easeInOutCubic(slots.progress), this.slotBuffers)
      drawing.drawSlot(slot, state, offsets[slot], onItsWay)
    }
  }

  private movingBody(): Points | null {
    const { body } = this
    return body && mixPoints(body.way.from, body.way.to, easeInOutCubic(body.progress), this.bodyBuffer)
  }

  private sizeOf(name: AttachmentName): number {
    const target = this.state.attach.includes(name) ? 1 : 0
    if (!this.attachments) return target
    const { way, progress } = this.attachments
    // Growing overshoots, shrinking starts slowly. Halfway from 0 to 1 the size is already about
    // 1.09; halfway from 1 to 0 it is still 0.875. An attachment that doesn't change has equal
    // ends and keeps its size.
    return mix(way[name], target, target > way[name] ? easeOutBack(progress) : easeInCubic(progress))
  }
}
