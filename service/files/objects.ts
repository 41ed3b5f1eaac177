import type { Backend } from '../backend'
import { randomText } from '../random'

/** The bytes of uploaded files, by their path. They lie in parts: one value holds a photo, but no long video. */
export interface StoredObject {
  path: string
  /** MIME type */
  type: string
  size: number
  /** Names its bytes: another one as soon as they are others. */
  content: string
}

interface ObjectRow extends StoredObject {
  part_size: number
}

const PART_BYTES = 1024 * 1024

/** Follows a picture's path in that of its small one, which goes with it. */
export const SMALL = '/small'

export function storeObject(backend: Backend, path: string, type: string, bytes: Uint8Array): void {
  backend.database.write(() => {
    const content = randomText(backend, 12)
    for (let start = 0; start < bytes.length; start += PART_BYTES)
      storePart(backend, content, start / PART_BYTES, bytes.subarray(start, start + PART_BYTES))
    nameContent(backend, { path, type, size: bytes.length, content, part_size: PART_BYTES })
  })
}

export function storePart({ database }: Backend, content: string, number: number, bytes: Uint8Array): void {
  database.run('INSERT OR REPLACE INTO parts VALUES (?, ?, ?)', [content, number, bytes])
}

/** Makes stored parts an object. Answers false when one is missing, or the parts before the last differ in size. */
export function joinParts(backend: Backend, content: string, path: string, type: string): boolean {
  const sizes = backend.database.all<{ number: number; size: number }>(
    'SELECT number, length(bytes) AS size FROM parts WHERE content = ? ORDER BY number',
    content,
  )
  const part_size = sizes[0]?.size ?? 0
  const isWhole = sizes.every(
    ({ number, size }, index) =>
      number === index && (size === part_size || (index === sizes.length - 1 && size < part_size)),
  )
  if (!isWhole || sizes.length === 0) return false
  const size = sizes.reduce((sum, part) => sum + part.size, 0)
  backend.database.write(() => nameContent(backend, { path, type, size, content, part_size }))
  return true
}

function nameContent(backend: Backend, { path, type, size, content, part_size }: ObjectRow): void {
  deleteObject(backend, path)
  backend.database.run('INSERT INTO objects VALUES (?, ?, ?, ?, ?)', [path, type, size, content, part_size])
}

export function deleteObject({ database }: Backend, path: string): void {
  const paths = [path, path + SMALL]
  database.write(() => {
    database.run(
      'DELETE FROM parts WHERE content IN (SELECT content FROM objects WHERE path IN (?, ?))',
      paths,
    )
    database.run('DELETE FROM objects WHERE path IN (?, ?)', paths)
  })
}

/** Erases all objects in a folder, and what was on its way there. */
export function deleteFolder(backend: Backend, folder: string): void {
  const paths = backend.database.all<{ path: string }>(
    "SELECT path FROM objects WHERE path > ?1 || '/' AND path < ?1 || '0'",
    [folder],
  )
  for (const { path } of paths) deleteObject(backend, path)
  deleteParts(backend, `${folder}/`)
}

/** Forgets the parts whose names begin so. */
export function deleteParts({ database }: Backend, prefix: string): void {
  database.run('DELETE FROM parts WHERE content >= ? AND content < ?', [prefix, `${prefix}\u{10ffff}`])
}

export function findObject({ database }: Backend, path: string): StoredObject | null {
  return database.get<StoredObject>('SELECT path, type, size, content FROM objects WHERE path = ?', path)
}

/** The bytes from `start` up to `end`, piece by piece, so that a long video is never in memory whole. */
export async function* readObject({ database }: Backend, path: string, start: number, end: number) {
  const object = database.get<ObjectRow>('SELECT * FROM objects WHERE path = ?', path)
  if (!object) return
  const { content, part_size } = object
  for (let number = Math.floor(start / part_size); number * part_size < end; number++) {
    const part = database.get<{ bytes: Uint8Array }>(
      'SELECT bytes FROM parts WHERE content = ? AND number = ?',
      [content, number],
    )
    // Replaced or deleted while it was read: the receiver notices by the length.
    if (!part) return
    const offset = number * part_size
    yield part.bytes.subarray(Math.max(start - offset, 0), end - offset)
  }
}
