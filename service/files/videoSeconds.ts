import type { Backend } from '../backend'
import { readObject, type StoredObject } from './objects'

/** Real files have a handful of boxes before their header. */
const MOST_BOXES = 100

/** How long an MP4 or QuickTime file plays, rounded up; null where its header does not tell. */
export async function videoSeconds(backend: Backend, { path, size }: StoredObject): Promise<number | null> {
  let start = 0
  for (let boxes = 0; boxes < MOST_BOXES && start + 40 <= size; boxes++) {
    const pieces: Uint8Array[] = []
    for await (const piece of readObject(backend, path, start, start + 40)) pieces.push(piece)
    const box = Buffer.concat(pieces, 40)
    const kind = box.toString('latin1', 4, 8)
    if (kind === 'mvhd') {
      const isWide = box[8] === 1
      const length = isWide ? Number(box.readBigUInt64BE(32)) : box.readUInt32BE(24)
      const seconds = Math.ceil(length / box.readUInt32BE(isWide ? 28 : 20))
      return Number.isSafeInteger(seconds) && seconds > 0 ? seconds : null
    }
    const length = box.readUInt32BE(0)
    // The header lies inside "moov". A length of 1 says that a longer one follows.
    start += kind === 'moov' ? 8 : length === 1 ? Number(box.readBigUInt64BE(8)) : length
  }
  return null
}
