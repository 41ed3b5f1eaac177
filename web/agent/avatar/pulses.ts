/** Gestures of the whole avatar that play once. */
import type { Offset } from './offset'

export interface Pulse {
  durationMs: number
  /** `progress` runs from 0 to 1. */
  offsetAt(progress: number): Partial<Offset>
}

export const PULSES = {
  nod: {
    durationMs: 420,
    offsetAt(progress) {
      // Half a sine, so the nod starts and ends at rest and is deepest, 1.2 down and 3 degrees
      // round, at 0.5.
      const depth = Math.sin(Math.PI * progress)
      return { dy: 1.2 * depth, rotation: 3 * depth }
    },
  },
  bounce: {
    durationMs: 380,
    offsetAt(progress) {
      const stretch = 0.09 * Math.sin(2 * Math.PI * progress)
      return { dy: -3 * Math.sin(Math.PI * progress), scaleY: 1 + stretch, scaleX: 1 - 0.7 * stretch }
    },
  },
  shake: {
    durationMs: 460,
    offsetAt(progress) {
      // After 2.2 swings the sine isn't back at 0; the factor `1 - progress` brings it there, so
      // the shake ends without a jump.
      const swing = Math.sin(2 * Math.PI * 2.2 * progress) * (1 - progress)
      return { dx: 1.6 * swing, rotation: -1.6 * swing }
    },
  },
} satisfies Record<string, Pulse>

export type PulseName = keyof typeof PULSES
