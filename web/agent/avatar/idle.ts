/** The small motion that keeps each state alive. Every time here is one of the idle clock, in milliseconds. */
import { SLOTS, type Slot } from './artwork'
import { easeOutBack, easeOutCubic, mix, smoothstep } from './easing'
import { AT_REST, type Offset } from './offset'
import type { AvatarState, IdleKind } from './states'

export type Offsets = Record<Slot, Offset>

/** Weaker motion is none. */
const FAINTEST = 0.001
const BLINK = { closing: 70, opening: 90, depth: 0.86, first: 2500, later: 3000, spread: 2000 }
const SPARKLE = { wait: 550, firstSpread: 400, laterSpread: 450, charge: 1200, burst: 500 }
const BLINKING: readonly IdleKind[] = ['blink', 'wink', 'ponder']

const upTo = (most: number): number => Math.random() * most

/** Half a sine over a stretch of time, and nothing outside it. */
const bump = (time: number, start: number, length: number): number =>
  time >= start && time < start + length ? Math.sin((Math.PI * (time - start)) / length) : 0

function swell(offset: Offset, by: number): void {
  offset.scaleX = offset.scaleY = 1 + by
}

class Blink {
  private dueAt = BLINK.first + upTo(BLINK.spread)
  private startedAt: number | null = null

  postpone(clock: number): void {
    this.startedAt = null
    this.dueAt = clock + BLINK.later + upTo(BLINK.spread)
  }

  /** How long the eyes stay open. */
  waitAt = (clock: number): number => (this.startedAt === null ? Math.max(0, this.dueAt - clock) : 0)

  /** The height of the eyes, 1 while they are open. */
  heightAt(clock: number, strength: number): number {
    if (clock > this.dueAt && strength > 0.5) this.startedAt ??= clock
    if (this.startedAt === null) return 1
    const time = clock - this.startedAt
    if (time >= BLINK.closing + BLINK.opening) {
      this.postpone(clock)
      return 1
    }
    const shut = time < BLINK.closing ? time / BLINK.closing : 1 - (time - BLINK.closing) / BLINK.opening
    return 1 - BLINK.depth * shut * strength
  }
}

/** Waits, swells and winds back, then bursts into a quarter turn, after which it looks as before. */
class Sparkle {
  /** Since the charge began: below 0 while it waits. */
  private time = 0

  constructor() {
    this.reset()
  }

  get isBursting(): boolean {
    return this.time >= SPARKLE.charge
  }

  reset(spread = SPARKLE.firstSpread): void {
    this.time = -(SPARKLE.wait + upTo(spread))
  }

  advance(step: number): void {
    this.time += step
    if (this.time >= SPARKLE.charge + SPARKLE.burst) this.reset(SPARKLE.laterSpread)
  }

  move(offset: Offset, strength: number): void {
    if (this.time < 0) return
    const woundBack = -6 * strength
    if (this.isBursting) {
      const burst = (this.time - SPARKLE.charge) / SPARKLE.burst
      offset.rotation = mix(woundBack, 90, easeOutBack(burst))
      swell(offset, (0.07 * (1 - easeOutCubic(burst)) - 0.015 * Math.sin(Math.PI * burst)) * strength)
    } else {
      const charge = this.time / SPARKLE.charge
      offset.rotation = woundBack * smoothstep((charge - 0.66) / 0.34)
      swell(offset, 0.07 * (0.5 - 0.5 * Math.cos(Math.PI * charge)) * strength)
    }
  }
}

interface Moment {
  state: AvatarState
  clock: number
  strength: number
  /** A sine of that period, as high as the strength. */
  wave: (period: number, phase?: number) => number
  eyeHeight: number
  sparkle: Sparkle
}

const MOTIONS: Record<IdleKind, (offsets: Offsets, moment: Moment) => void> = {
  blink({ A, B }, { eyeHeight }) {
    A.scaleY = B.scaleY = eyeHeight
  },
  wink({ A, B }, { eyeHeight, wave }) {
    const period = 2 * Math.PI * 1400
    B.scaleY = eyeHeight
    A.dy = 0.35 * wave(period)
    A.rotation = 1.5 * wave(period, 1.1)
  },
  joy({ A, B }, { wave }) {
    const lift = wave(2800)
    A.dy = B.dy = -0.35 * lift
    A.scaleY = B.scaleY = 1 + 0.04 * lift
    A.rotation = 1.2 * lift
    B.rotation = -1.2 * lift
  },
  bounce({ A, B, C }, { clock, strength }) {
    for (const [place, dot] of [A, C, B].entries())
      dot.dy = -1.3 * strength * bump((clock / 1150 - 0.13 * place + 1) % 1, 0, 0.34)
  },
  scan({ A, B }, { wave }) {
    A.dx = B.dx = 0.75 * wave(2600, Math.PI / 2)
    A.dy = B.dy = 0.75 * wave(2600)
  },
  sparklePop({ A, B }, { sparkle, strength }) {
    sparkle.move(A, strength)
    sparkle.move(B, strength)
  },
  /** Bright and dim keys change places, and back. Those that brighten are pressed. */
  typing(offsets, { state, clock, strength }) {
    const half = 560
    const [time, isFirstHalf] = [clock % half, clock % (2 * half) < half]
    const swapped = isFirstHalf ? smoothstep(time / 110) : 1 - smoothstep(time / 110)
    const press = 0.09 * bump(time, 0, 176) * strength
    for (const slot of SLOTS) {
      const [spec, key] = [state.slots[slot], offsets[slot]]
      if (spec.kind !== 'blob') continue
      const isBright = spec.op > 0.75
      key.opacity = mix(spec.op, isBright ? 0.5 : 1, swapped * strength)
      if (isBright === isFirstHalf) continue
      key.scaleY = 1 - press
      key.dy = 1.4 * press
    }
  },
  ponder({ A, B, D, E }, { eyeHeight, wave }) {
    A.scaleY = B.scaleY = eyeHeight
    D.rotation = E.rotation = 6.5 * wave(2600)
    D.dy = E.dy = -0.35 * wave(1300)
  },
  snooze({ A, B, D }, { wave }) {
    const breath = wave(3800)
    const rise = Math.max(0, breath)
    swell(D, 0.11 * rise)
    D.dy = -0.6 * rise
    D.rotation = 2 * rise
    A.dy = B.dy = 0.25 * breath
  },
  jolt({ A, B, D, E }, { clock, strength, wave }) {
    const beat = (lag: number): number =>
      (0.15 * bump(clock % 1700, lag, 150) + 0.1 * bump(clock % 1700, 230 + lag, 150)) * strength
    swell(D, beat(0))
    swell(E, beat(60))
    swell(A, 0.04 * wave(2400))
    swell(B, 0.04 * wave(2400))
  },
}

export class IdleMotion {
  /** Written anew by each step. */
  readonly offsets = Object.fromEntries(SLOTS.map((slot) => [slot, { ...AT_REST }])) as Offsets
  private clock = 0
  private readonly blink = new Blink()
  private readonly sparkle = new Sparkle()

  /** How long a state that only blinks stands still now, by the idle clock. */
  stillFor = (state: AvatarState): number => (state.idle === 'blink' ? this.blink.waitAt(this.clock) : 0)

  /** The time passes, and nothing moves meanwhile. */
  skip(duration: number): void {
    this.clock += duration
  }

  /** `strength` runs from 0 to 1; `gaze` is where the eyes look, from -1 to 1 on each axis. */
  advance(step: number, state: AvatarState, strength: number, gaze: { x: number; y: number }): void {
    const { offsets, blink, sparkle } = this
    const clock = (this.clock += step)
    for (const slot of SLOTS) Object.assign(offsets[slot], AT_REST)
    const isBlinking = BLINKING.includes(state.idle)
    if (!isBlinking) blink.postpone(clock)
    // A burst ends its turn: stopped halfway, the sparkle would jump.
    const isMoving = strength > FAINTEST || (state.idle === 'sparklePop' && sparkle.isBursting)
    if (isMoving && state.idle === 'sparklePop') sparkle.advance(step)
    else sparkle.reset()
    if (!isMoving) return

    const wave = (period: number, phase = 0): number =>
      Math.sin((2 * Math.PI * clock) / period + phase) * strength
    const eyeHeight = isBlinking ? blink.heightAt(clock, strength) : 1
    MOTIONS[state.idle](offsets, { state, clock, strength, wave, eyeHeight, sparkle })
    for (const slot of state.gaze) {
      offsets[slot].dx += 0.6 * gaze.x * strength
      offsets[slot].dy += 0.45 * gaze.y * strength
    }
  }
}
