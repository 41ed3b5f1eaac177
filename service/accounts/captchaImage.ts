/**
 * The signs of the captcha as pen strokes in a box of 10 by 14. Drawn strokes need no font and can't be
 * selected as text. Signs that are easily taken for another (0 and O, 1 and I, 5 and S) are left out.
 */
const STROKES: Record<string, string> = {
  A: 'M0 14 L5 0 L10 14 M2 9 H8',
  C: 'M10 3 C8 -1 0 -1 0 7 C0 15 8 15 10 11',
  E: 'M9 0 H0 V14 H9 M0 7 H7',
  F: 'M9 0 H0 V14 M0 7 H7',
  H: 'M0 0 V14 M10 0 V14 M0 7 H10',
  K: 'M0 0 V14 M9 0 L0 8 M3 6 L10 14',
  L: 'M0 0 V14 H9',
  M: 'M0 14 V0 L5 8 L10 0 V14',
  N: 'M0 14 V0 L10 14 V0',
  P: 'M0 14 V0 H5 C11 0 11 8 5 8 H0',
  R: 'M0 14 V0 H5 C11 0 11 7 5 7 H0 M5 7 L10 14',
  T: 'M0 0 H10 M5 0 V14',
  W: 'M0 0 L2 14 L5 5 L8 14 L10 0',
  X: 'M0 0 L10 14 M10 0 L0 14',
  Y: 'M0 0 L5 7 L10 0 M5 7 V14',
  3: 'M1 0 H9 L4 5 C11 5 11 14 4 14 C2 14 0 13 0 11',
  4: 'M7 14 V0 L0 10 H10',
  7: 'M0 0 H10 L4 14',
}

export const CAPTCHA_SIGNS = Object.keys(STROKES).join('')

const WIDTH = 116
const HEIGHT = 40
const INKS = ['#2f6f4f', '#3a5a8c', '#8a4b2a', '#5b4a8a']

/** A picture of the code, as an address that an image shows. `random` answers numbers from 0 up to 1. */
export function drawCaptcha(code: string, random: () => number): string {
  const between = (low: number, high: number) => (low + random() * (high - low)).toFixed(1)
  const pick = () => INKS[Math.floor(random() * INKS.length)]
  const step = (WIDTH - 16) / code.length
  const signs = Array.from(code, (sign, index) => {
    const place = `translate(${(12 + index * step).toFixed(1)} ${between(8, 13)}) rotate(${between(-14, 14)} 5 7)`
    return `<path d="${STROKES[sign]}" stroke="${pick()}" stroke-width="2.2" transform="${place} scale(1.25)"/>`
  })
  const lines = Array.from(
    { length: 3 },
    () =>
      `<path d="M0 ${between(4, 36)} C30 ${between(0, 40)} 80 ${between(0, 40)} ${WIDTH} ${between(4, 36)}"` +
      ` stroke="${pick()}" stroke-width="1" opacity="0.45"/>`,
  )
  const image =
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${WIDTH} ${HEIGHT}" width="${WIDTH}" height="${HEIGHT}">` +
    `<rect width="${WIDTH}" height="${HEIGHT}" fill="#f3f5f2"/>` +
    `<g fill="none" stroke-linecap="round" stroke-linejoin="round">${signs.join('')}${lines.join('')}</g></svg>`
  return `data:image/svg+xml;base64,${Buffer.from(image).toString('base64')}`
}
