import type { Backend } from '../backend'

/** The bytes of uploaded files, by their path. */
export interface StoredObject {
  path: string
  /** MIME type */
  type: string
  size: number
}

const PART_BYTES = 1024 * 1024

export function storeObject({ database }: Backend, path: string, type: string, bytes: Uint8Array): void {
  database.write(() => {
    database.run('DELETE FROM stored_objects WHERE path = ?', path)
    database.run('INSERT INTO stored_objects VALUES (?, ?, ?)', [path, type, bytes.length])
    for (let start = 0; start < bytes.length; start += PART_BYTES)
      database.run('INSERT INTO object_parts VALUES (?, ?, ?)', [
        path,
        start / PART_BYTES,
        bytes.subarray(start, start + PART_BYTES),
      ])
  })
}

export function findObject({ database }: Backend, path: string): StoredObject | null {
  return database.get<StoredObject>('SELECT * FROM stored_objects WHERE path = ?', path)
}

/** The bytes from `start` up to `end`, piece by piece, so that a long video is never in memory whole. */
export async function* readObject({ database }: Backend, path: string, start: number, end: number) {
  for (let number = Math.floor(start / PART_BYTES); number * PART_BYTES < end; number++) {
    const part = database.get<{ bytes: Uint8Array }>(
      'SELECT bytes FROM object_parts WHERE path = ? AND number = ?',
      [path, number],
    )
    // Replaced or deleted while it was read: the receiver notices by the length.
    if (!part) return
    const offset = number * PART_BYTES
    yield part.bytes.subarray(Math.max(start - offset, 0), end - offset)
  }
}
