/** Arithmetic on the theme's colours, for what a style sheet can't mix: a canvas, or a picture. */
export interface Color {
  /** Each from 0 to 1. */
  r: number
  g: number
  b: number
  a: number
}

export const readCssVariable = (name: string): string =>
  getComputedStyle(document.documentElement).getPropertyValue(name).trim()

/** Reads "rgb(…)", "rgba(…)", "#abc", "#aabbcc", or the variable in "var(--name)". Anything else is black. */
export function parseColor(text: string): Color {
  const [, name] = /^\s*var\(\s*(--[\w-]+)/.exec(text) ?? []
  const value = (name ? readCssVariable(name) : text).trim()
  const [, ...numbers] =
    /^rgba?\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)\s*(?:,\s*([\d.]+)\s*)?\)/.exec(value)?.map(Number) ?? []
  const [red = 0, green = 0, blue = 0, alpha = NaN] = numbers
  if (numbers.length)
    return { r: red / 255, g: green / 255, b: blue / 255, a: Number.isNaN(alpha) ? 1 : alpha }
  const digits = value.replace(/^#/, '').replace(/^([\da-f])([\da-f])([\da-f])$/i, '$1$1$2$2$3$3')
  const number = /^[\da-f]{6}$/i.test(digits) ? parseInt(digits, 16) : 0
  return { r: (number >> 16) / 255, g: ((number >> 8) & 255) / 255, b: (number & 255) / 255, a: 1 }
}

/** What is seen where the overlay lies on the base. */
export function blendColors(base: Color, overlay: Color): Color {
  const rest = base.a * (1 - overlay.a)
  const a = overlay.a + rest
  const blend = (channel: 'r' | 'g' | 'b') => (overlay[channel] * overlay.a + base[channel] * rest) / (a || 1)
  return { r: blend('r'), g: blend('g'), b: blend('b'), a }
}

/** "#AABBCC", without the transparency. */
export const colorToHex = ({ r, g, b }: Color): string =>
  `#${[r, g, b]
    .map((channel) =>
      Math.round(channel * 255)
        .toString(16)
        .padStart(2, '0'),
    )
    .join('')}`.toUpperCase()
