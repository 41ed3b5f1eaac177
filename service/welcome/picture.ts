import { clamp } from '@common/numbers'
import { encodePng } from './png'

type Colour = readonly [red: number, green: number, blue: number]

const WIDTH = 1200
const HEIGHT = 800

const SKY_TOP: Colour = [142, 186, 206]
const SKY_LOW: Colour = [252, 226, 190]
const SUN: Colour = [255, 246, 222]
const MIST: Colour = [240, 224, 200]
const SUN_AT = { x: 830, y: 300, radius: 58 }

/** Ranges of hills from the farthest to the nearest: where they stand, how high and how wide their waves are. */
const HILLS = [
  { top: 400, height: 60, width: 260, colour: [164, 190, 178] },
  { top: 470, height: 70, width: 210, colour: [118, 162, 142] },
  { top: 555, height: 75, width: 290, colour: [72, 128, 104] },
  { top: 660, height: 80, width: 350, colour: [34, 88, 68] },
] as const

const mix = (from: Colour, to: Colour, share: number): Colour => [
  from[0] + (to[0] - from[0]) * share,
  from[1] + (to[1] - from[1]) * share,
  from[2] + (to[2] - from[2]) * share,
]
const asShare = (value: number) => clamp(value, 0, 1)

function ridge(index: number, x: number): number {
  const { top, height, width } = HILLS[index]!
  const phase = index * 2.1
  return top - height * (0.6 * Math.sin(x / width + phase) + 0.3 * Math.sin(x / (width * 0.37) + phase * 3))
}

function sky(x: number, y: number): Colour {
  const colour = mix(SKY_TOP, SKY_LOW, asShare(y / 460))
  const distance = Math.hypot(x - SUN_AT.x, y - SUN_AT.y)
  const glow = 0.55 * Math.exp(-distance / 170)
  return mix(colour, SUN, Math.max(asShare(SUN_AT.radius - distance), glow))
}

/** Morning over green hills: the photo in the first memos, drawn here so that nobody's has to travel along. */
export function drawHills(): Uint8Array {
  const colours = new Uint8Array(WIDTH * HEIGHT * 3)
  for (let x = 0; x < WIDTH; x++) {
    const ridges = HILLS.map((_, index) => ridge(index, x))
    for (let y = 0; y < HEIGHT; y++) {
      // The nearest hill hides what is behind it, but for the one pixel in which its edge lies.
      const nearest = ridges.findLastIndex((top) => y >= top - 1)
      const share = nearest < 0 ? 0 : asShare(y - ridges[nearest]! + 1)
      let colour = share < 1 ? behind(ridges, nearest, x, y) : SKY_LOW
      if (nearest >= 0) colour = mix(colour, hill(ridges, nearest, y), share)
      colours.set(colour, (y * WIDTH + x) * 3)
    }
  }
  return encodePng(WIDTH, HEIGHT, colours)
}

function behind(ridges: readonly number[], nearest: number, x: number, y: number): Colour {
  const next = ridges.findLastIndex((top, index) => index < nearest && y >= top)
  return next < 0 ? sky(x, y) : hill(ridges, next, y)
}

/** Mist lies in the valleys, more of it far away. */
function hill(ridges: readonly number[], index: number, y: number): Colour {
  const mist = 0.5 * asShare((y - ridges[index]!) / 190) * (1 - index / HILLS.length)
  return mix(HILLS[index]!.colour, MIST, mist)
}
