/**
 * Draws the agent's avatar and keeps it alive. Each frame moves the figure on towards its state, adds the
 * state's idle motion, the gaze and a running pulse, and writes to the page only what has changed.
 */
import { THEMES, type Theme } from './artwork'
import { AvatarDrawing } from './drawing'
import { clamp, easeOutCubic, mix } from './easing'
import { Figure } from './figure'
import { Gaze } from './gaze'
import { IdleMotion } from './idle'
import { PULSES, type Pulse, type PulseName } from './pulses'
import { stateNamed, STATES, type StateName } from './states'

export interface AvatarOptions {
  state?: string
  /** A number means pixels. */
  size?: number | string
  idle?: boolean
  speed?: number
  theme?: string
  /** False gives a still drawing: no frames, no idle motion, no gaze, no pulses. */
  motion?: boolean
  gaze?: boolean
  className?: string
}

const FIRST_STEP_MS = 16
/** After a pause, in a hidden window for instance, the motion goes on from where it was. */
const LONGEST_STEP_MS = 64
const IDLE_FADE_MS = 120
/** A shorter rest isn't worth a timer. */
const SHORTEST_REST_MS = 100
/** The idle motion comes nearer and nearer to its full strength. */
const FULL_WEIGHT = 0.999

export class Avatar {
  readonly element: SVGSVGElement
  private state: StateName
  private theme: Theme = 'light'
  private speed = 1
  private readonly hasMotion: boolean
  private isIdleOn: boolean
  private isGazeOn: boolean
  /** Follows `isIdleOn` softly, from 0 to 1. */
  private idleWeight: number
  private playing: { pulse: Pulse; clock: number } | null = null
  private frame: number | null = null
  private lastFrameAt: number | null = null
  /** Runs while nothing moves: until the next blink, no frame would show anything new. */
  private rest: { timer: ReturnType<typeof setTimeout>; since: number } | null = null
  private isDestroyed = false
  private readonly drawing = new AvatarDrawing()
  private readonly idle = new IdleMotion()
  private readonly figure: Figure
  private readonly gaze: Gaze

  constructor(container: Element, options: AvatarOptions) {
    const {
      state = 'default',
      size = 40,
      idle = true,
      speed,
      theme = '',
      motion = true,
      gaze = true,
    } = options
    this.element = this.drawing.element
    this.state = stateNamed(state) ?? 'default'
    this.hasMotion = motion
    this.isIdleOn = motion && idle
    this.isGazeOn = motion && gaze
    this.idleWeight = this.isIdleOn ? 1 : 0
    this.figure = new Figure(STATES[this.state])
    this.gaze = new Gaze(this.element, this.wake)
    this.setTheme(theme)
    this.setSpeed(speed)
    this.setSize(size)
    if (options.className) this.element.setAttribute('class', options.className)
    container.append(this.element)
    this.draw(0)
    this.setPaused(false)
  }

  getState = (): StateName => this.state
  getSpeed = (): number => this.speed
  getTheme = (): Theme => this.theme
  isGazeEnabled = (): boolean => this.isGazeOn
  isIdleEnabled = (): boolean => this.isIdleOn

  setState(name: string): void {
    const state = stateNamed(name)
    if (!state) throw new Error(`[kovra-avatar] unknown state: ${name}`)
    if (state === this.state) return
    this.state = state
    this.wake()
    if (this.hasMotion) return this.figure.morphTo(STATES[state], performance.now(), this.speed)
    this.figure.state = STATES[state]
    this.draw(0)
  }

  pulse(name: string): void {
    if (!this.hasMotion || !Object.hasOwn(PULSES, name)) return
    this.playing = { pulse: PULSES[name as PulseName], clock: 0 }
    this.wake()
  }

  setGazeEnabled(isOn: boolean): void {
    this.isGazeOn = this.hasMotion && isOn
    this.wake()
  }

  setIdleEnabled(isOn: boolean): void {
    this.isIdleOn = this.hasMotion && isOn
    this.wake()
  }

  setSpeed(speed: unknown): void {
    this.wake()
    this.speed = Number(speed) > 0 ? Number(speed) : 1
  }

  setTheme(name: string): void {
    if (Object.hasOwn(THEMES, name)) this.theme = name as Theme
    this.drawing.colour(this.theme)
  }

  setSize(size: number | string): void {
    this.drawing.resize(size)
  }

  /** An avatar that nobody sees asks for no frames. */
  setPaused(isPaused: boolean): void {
    if (this.rest) clearTimeout(this.rest.timer)
    this.rest = null
    if (this.frame !== null) cancelAnimationFrame(this.frame)
    this.frame = isPaused || !this.hasMotion || this.isDestroyed ? null : requestAnimationFrame(this.onFrame)
  }

  destroy(): void {
    this.isDestroyed = true
    this.setPaused(true)
    this.gaze.stop()
    this.element.remove()
  }

  private readonly onFrame = (now: number): void => {
    const step = this.lastFrameAt === null ? FIRST_STEP_MS : clamp(now - this.lastFrameAt, 0, LONGEST_STEP_MS)
    this.lastFrameAt = now
    this.figure.advance(now)
    this.draw(step)
    const restMs = this.stillFor()
    if (restMs < SHORTEST_REST_MS) this.frame = requestAnimationFrame(this.onFrame)
    else {
      this.frame = null
      this.rest = { timer: setTimeout(this.wake, restMs), since: now }
    }
  }

  private stillFor(): number {
    const { figure, gaze, idle } = this
    const isMoving = figure.isMorphing || this.playing || !gaze.isStill || this.idleWeight < FULL_WEIGHT
    return isMoving ? 0 : idle.stillFor(figure.state) / this.speed
  }

  private readonly wake = (): void => {
    if (!this.rest) return
    clearTimeout(this.rest.timer)
    const now = performance.now()
    this.idle.skip(Math.max(0, now - this.rest.since) * this.speed)
    this.rest = null
    this.lastFrameAt = now
    this.frame = requestAnimationFrame(this.onFrame)
  }

  private draw(stepMs: number): void {
    const { figure, gaze, idle } = this
    gaze.advance(stepMs, this.isGazeOn && figure.state.gaze.length > 0)
    this.idleWeight = mix(this.idleWeight, this.isIdleOn ? 1 : 0, Math.min(1, stepMs / IDLE_FADE_MS))
    // The motion of a new state fades in while its shape arrives.
    idle.advance(stepMs * this.speed, figure.state, this.idleWeight * easeOutCubic(figure.slotProgress), gaze)
    figure.draw(this.drawing, idle.offsets)
    this.drawPulse(stepMs * this.speed)
  }

  private drawPulse(step: number): void {
    if (!this.playing) return
    const { pulse } = this.playing
    const progress = (this.playing.clock += step) / pulse.durationMs
    if (progress >= 1) this.playing = null
    this.drawing.drawPulse(this.playing && pulse.offsetAt(progress))
  }
}

/** `container` is an element, or a selector. */
export function createAvatar(container: Element | string | null, options: AvatarOptions = {}): Avatar {
  const element = typeof container === 'string' ? document.querySelector(container) : container
  if (!element) throw new Error('[kovra-avatar] container not found')
  return new Avatar(element, options)
}
