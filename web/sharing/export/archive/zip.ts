/**
 * Packs files into a ZIP archive without copying them: the archive is a Blob made of their Blobs and the few bytes
 * between them. Pictures and recordings don't get smaller, so nothing is compressed. Unlike the writer of our
 * library for archives, this one goes on beyond 4 GB and 65,535 files, which years of attachments reach.
 */
import { crc32 } from '@common/crc32'

export interface ZipEntry {
  path: string
  content: Blob
}

const READ_AT_ONCE = 4 * 1024 * 1024
/** In a field of four bytes this says that the number stands in a wider field. */
const TOO_WIDE = 0xffffffff
const TOO_MANY = 0xffff
const VERSION = 45
const UTF8_NAMES = 0x800

type Field = [bytes: 2 | 4 | 8, value: number]

function record(...fields: Field[]): Uint8Array<ArrayBuffer> {
  const view = new DataView(new ArrayBuffer(fields.reduce((sum, [bytes]) => sum + bytes, 0)))
  let place = 0
  for (const [bytes, value] of fields) {
    if (bytes === 2) view.setUint16(place, value, true)
    else if (bytes === 4) view.setUint32(place, value, true)
    else view.setBigUint64(place, BigInt(value), true)
    place += bytes
  }
  return new Uint8Array(view.buffer)
}

const dosTime = (date: Date): Field[] => [
  [2, (date.getHours() << 11) | (date.getMinutes() << 5) | (date.getSeconds() >> 1)],
  [2, ((date.getFullYear() - 1980) << 9) | ((date.getMonth() + 1) << 5) | date.getDate()],
]

const wideFields = (values: number[]) =>
  values.length
    ? record([2, 1], [2, values.length * 8], ...values.map((value): Field => [8, value]))
    : record()

function endOf(count: number, size: number, start: number): Uint8Array<ArrayBuffer>[] {
  const isWide = count >= TOO_MANY || start + size >= TOO_WIDE
  const files: Field = [2, isWide ? TOO_MANY : count]
  const end = record([4, 0x06054b50], [4, 0], files, files, [4, size], [4, isWide ? TOO_WIDE : start], [2, 0])
  if (!isWide) return [end]
  return [
    record([4, 0x06064b50], [8, 44], [2, VERSION], [2, VERSION], [8, 0]),
    record([8, count], [8, count], [8, size], [8, start]),
    record([4, 0x07064b50], [4, 0], [8, start + size], [4, 1]),
    end,
  ]
}

export async function packZip(
  entries: readonly ZipEntry[],
  { date, signal, onProgress }: { date: Date; signal: AbortSignal; onProgress?: (share: number) => void },
): Promise<Blob> {
  const allBytes = entries.reduce((sum, { content }) => sum + content.size, 0)
  const files: BlobPart[] = []
  const directory: Uint8Array<ArrayBuffer>[] = []
  let offset = 0
  let bytesRead = 0
  for (const { path, content } of entries) {
    let crc = 0
    for (let start = 0; start < content.size; start += READ_AT_ONCE) {
      signal.throwIfAborted()
      const piece = await content.slice(start, start + READ_AT_ONCE).arrayBuffer()
      crc = crc32(piece, crc)
      onProgress?.((bytesRead += piece.byteLength) / allBytes)
    }
    const name = new TextEncoder().encode(path)
    const isWide = offset + content.size >= TOO_WIDE
    const size: Field = [4, isWide ? TOO_WIDE : content.size]
    const version: Field = [2, isWide ? VERSION : 20]
    const facts: Field[] = [
      version,
      [2, UTF8_NAMES],
      [2, 0],
      ...dosTime(date),
      [4, crc],
      size,
      size,
      [2, name.length],
    ]

    const sizes = wideFields(isWide ? [content.size, content.size] : [])
    const head = record([4, 0x04034b50], ...facts, [2, sizes.length])
    files.push(head, name, sizes, content)

    const wide = wideFields(isWide ? [content.size, content.size, offset] : [])
    // Made on Unix, as a file that all may read: older programs misread the names of other systems.
    const origin: Field[] = [
      [4, 0x02014b50],
      [2, 0x300 | VERSION],
    ]
    const place: Field[] = [
      [4, 0],
      [2, 0],
      [4, 0o100644 * 0x10000],
      [4, isWide ? TOO_WIDE : offset],
    ]
    directory.push(record(...origin, ...facts, [2, wide.length], ...place), name, wide)
    offset += head.length + name.length + sizes.length + content.size
  }
  const directorySize = directory.reduce((sum, { length }) => sum + length, 0)
  return new Blob([...files, ...directory, ...endOf(entries.length, directorySize, offset)], {
    type: 'application/zip',
  })
}
