import { ImportProblem } from './problems'

/** The detector needs no more, and takes its time over each byte. */
const SAMPLE_BYTES = 200_000

const EAST_ASIAN = /^(?:gb|big5|shift.jis|euc-)/i

/** Null where the bytes are not of this encoding. A character that is cut off at the end does not count. */
function decodeStrictly(bytes: Uint8Array, encoding: string): string | null {
  try {
    return new TextDecoder(encoding, { fatal: true }).decode(bytes, { stream: true })
  } catch {
    return null
  }
}

/** Without its mark it shows by the zeros in the Latin letters of the header. */
function utf16Of([first, second, third, fourth]: Uint8Array): string | null {
  if ((first === 0xff && second === 0xfe) || (second === 0 && fourth === 0)) return 'utf-16le'
  return (first === 0xfe && second === 0xff) || (first === 0 && third === 0) ? 'utf-16be' : null
}

async function detectEncoding(bytes: Uint8Array): Promise<string> {
  const { detect } = await import('jschardet')
  const start =
    bytes.lastIndexOf(
      0x0a,
      bytes.findIndex((byte) => byte > 0x7f),
    ) + 1
  const detected = detect(bytes.subarray(start, start + SAMPLE_BYTES)).encoding ?? 'utf-8'
  if (/^gb/i.test(detected)) return 'gb18030'
  if (/^big5/i.test(detected)) return 'big5'
  if (EAST_ASIAN.test(detected)) return detected
  // A few Chinese words are easily taken for another script.
  return decodeStrictly(bytes, 'gb18030') === null ? detected : 'gb18030'
}

export async function readFileWithDetectedEncoding(file: Blob): Promise<string> {
  const buffer = await file.arrayBuffer().catch(() => null)
  if (!buffer) throw new ImportProblem('unreadable')
  const bytes = new Uint8Array(buffer)
  const utf16 = utf16Of(bytes)
  const utf8 = utf16 ? null : decodeStrictly(bytes, 'utf-8')
  if (utf8 !== null) return utf8
  const hasUtf8Mark = bytes[0] === 0xef && bytes[1] === 0xbb && bytes[2] === 0xbf
  const encoding = utf16 ?? (hasUtf8Mark ? 'utf-8' : await detectEncoding(bytes))
  try {
    return new TextDecoder(encoding).decode(bytes)
  } catch {
    throw new ImportProblem('undecodable')
  }
}
