/** A file that was meant to be UTF-8: programs cut texts in the middle of a character, and old ones halve emoji. */

/** Old databases write an emoji as two halves of three bytes each. Nothing of it is lost. */
function joinHalves(bytes: Uint8Array): Uint8Array {
  const joined = new Uint8Array(bytes.length)
  let length = 0
  for (let place = 0; place < bytes.length; place++) {
    const half = halfAt(bytes, place, 0xa0)
    const other = half === null ? null : halfAt(bytes, place + 3, 0xb0)
    if (half === null || other === null) {
      joined[length++] = bytes[place]!
      continue
    }
    const whole = 0x10000 + half * 0x400 + other
    joined.set([0xf0 | (whole >> 18), ...[12, 6, 0].map((shift) => 0x80 | ((whole >> shift) & 0x3f))], length)
    length += 4
    place += 5
  }
  return joined.subarray(0, length)
}

/** The ten bits of a half; those of the first begin with 0xA0, those of the second with 0xB0. */
function halfAt(bytes: Uint8Array, place: number, kind: number): number | null {
  if (bytes[place] !== 0xed) return null
  const [second = 0, third = 0] = [bytes[place + 1], bytes[place + 2]]
  return (second & 0xf0) === kind && (third & 0xc0) === 0x80 ? ((second & 0x0f) << 6) | (third & 0x3f) : null
}

const DAMAGED = 0xfffd
const isLetter = (code: number) => (code | 0x20) >= 0x61 && (code | 0x20) <= 0x7a

/**
 * How much of a text speaks for UTF-8, for each character that can't be read. In other encodings hardly any three bytes
 * are a character of UTF-8 by chance, and two only beside more of their kind.
 */
function evidenceIn(text: string): number {
  let evidence = 0
  let damaged = 0
  for (let place = 0; place < text.length; place++) {
    const code = text.charCodeAt(place)
    if (code < 0x80) continue
    if (code === DAMAGED) damaged++
    else {
      const isBesideLetter = isLetter(text.charCodeAt(place - 1)) || isLetter(text.charCodeAt(place + 1))
      evidence += code > 0x7ff || isBesideLetter ? 3 : 1
    }
  }
  return evidence / damaged
}

/** Of a hundred thousand undamaged tables in other encodings one comes so far. */
export const CLEAR_EVIDENCE = 6
/** Thirty of them do, but also most of those that hold only two or three such letters, one of them damaged. */
export const SOME_EVIDENCE = 3

/** Takes bytes that are no valid UTF-8. What can't be read becomes U+FFFD. */
export function readAsUtf8(bytes: Uint8Array): { text: string; evidence: number } {
  const text = new TextDecoder().decode(joinHalves(bytes))
  return { text, evidence: evidenceIn(text) }
}
