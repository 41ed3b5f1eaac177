/** The avatar's shapes, drawn in a box of 40 by 40. Each is one path without holes. */
import type { Point } from './points'

export const SLOTS = ['A', 'B', 'C', 'D', 'E', 'F'] as const
/** The six white features: eyes, dots, keys and marks. */
export type Slot = (typeof SLOTS)[number]

export const THEMES = {
  light: ['#30CF79', '#64CFE2', '#6890F8'],
  dark: ['#30CF79', '#30BCD5', '#6890F8'],
} as const
export type Theme = keyof typeof THEMES

export function roundedBox(x: number, y: number, width: number, height: number, radius: number): string {
  const corner = (right: number, down: number): string =>
    `a${radius} ${radius} 0 0 1 ${right * radius} ${down * radius}`
  const [across, along] = [width - 2 * radius, height - 2 * radius]
  return `M${x + radius} ${y}h${across}${corner(1, 1)}v${along}${corner(-1, 1)}h${-across}${corner(-1, -1)}v${-along}${corner(1, -1)}Z`
}

export const disc = ([x, y]: Point, radius: number): string =>
  `M${x + radius} ${y}a${radius} ${radius} 0 1 1 ${-2 * radius} 0a${radius} ${radius} 0 1 1 ${2 * radius} 0Z`

export const BODIES = {
  /** Round, with one corner from which it speaks. */
  bubble: 'M20 3.33A16.67 16.67 0 0 1 20 36.67H6.83A3.5 3.5 0 0 1 3.33 33.17V20A16.67 16.67 0 0 1 20 3.33Z',
  /** A cloud of thought with six petals. */
  flower:
    'M14.5 7.74A7 7 0 0 1 27.5 7.74A7 7 0 0 1 34 19A7 7 0 0 1 27.5 30.26A7 7 0 0 1 14.5 30.26A7 7 0 0 1 8 19A7 7 0 0 1 14.5 7.74Z',
  page: roundedBox(3.5, 8.5, 27.5, 28, 6),
  keyboard: roundedBox(3.5, 10, 33, 26, 7),
} as const
export type Body = keyof typeof BODIES

export interface Attachment {
  d: string
  /** It grows from this point, and shrinks into it. */
  origin: Point
  /** The slot that it carries, and with which it moves. */
  slave?: Slot
}

export type AttachmentName = 'back' | 'qBloom' | 'zPlate' | 'bangCol' | 'dot'

export const ATTACHMENTS: Readonly<Record<AttachmentName, Attachment>> = {
  /** The edge of a second page. */
  back: {
    d: 'M13.5 3.4H29A7.7 7.7 0 0 1 36.7 11.1V26.5A1.6 1.6 0 0 1 33.5 26.5V11.6A5 5 0 0 0 28.5 6.6H13.5A1.6 1.6 0 0 1 13.5 3.4Z',
    origin: [22, 18],
  },
  qBloom: { d: roundedBox(24.8, 2.2, 14.6, 21, 7.3), origin: [28, 17], slave: 'D' },
  zPlate: { d: roundedBox(23, 2, 16, 16, 5), origin: [26, 15], slave: 'D' },
  bangCol: { d: roundedBox(25.5, 1, 12, 26, 6), origin: [29, 20] },
  /** The small bubble that leads up to the thought. */
  dot: { d: disc([6, 34], 2.7), origin: [8, 32] },
}

export const DRAWN = {
  winkingEye: 'M13.6 15.7L17.5 18.49L13.6 21.28',
  smilingLeftEye: 'M10.35 19.9C11.2 16.1 15.9 16.1 16.75 19.9',
  smilingRightEye: 'M23.41 19.9C24.26 16.1 28.96 16.1 29.81 19.9',
  sleepingLeftEye: 'M11.64 22.8C12.8 25.5 16.88 25.5 18.04 22.8',
  sleepingRightEye: 'M25.64 22.8C26.8 25.5 30.88 25.5 32.04 22.8',
  letterZ: 'M27 6H35L27 14H35',
  sparkle:
    'M19.1 10.8Q20 8.7 20.9 10.8Q23.2 16.8 29.2 19.1Q31.3 20 29.2 20.9Q23.2 23.2 20.9 29.2Q20 31.3 19.1 29.2Q16.8 23.2 10.8 20.9Q8.7 20 10.8 19.1Q16.8 16.8 19.1 10.8Z',
  questionHook:
    'M28.5 9.4C28.5 4.8 35.7 4.7 35.7 9.3C35.7 12.2 32.9 12.3 32.9 14.5A0.83 0.83 0 0 1 31.24 14.5C31.24 11.5 34.04 11.3 34.04 9.3C34.04 6.9 30.16 7 30.16 9.4A0.83 0.83 0 0 1 28.5 9.4Z',
  questionDot: disc([32.07, 18.6], 1.05),
  bangBar: 'M29.3 6.6A2.2 2.2 0 0 1 33.7 6.6L33.1 15.2A1.6 1.6 0 0 1 29.9 15.2Z',
  bangDot: disc([31.5, 21.5], 2.1),
} as const
