/*
 * Packs archives in memory and unpacks them with fflate, so that the hand-written headers are
 * checked by a reader that shares no code with the packer.
 */
import { crc32 } from 'node:zlib'
import { unzipSync } from 'fflate'
import { expect, test } from 'vitest'
import { packZip, type ZipEntry } from './zip'

async function packed(entries: ZipEntry[]) {
  const archive = await packZip(entries, { date: new Date(2025, 0, 7), signal: new AbortController().signal })
  return new Uint8Array(await archive.arrayBuffer())
}

test('files come back with their names, bytes and check sums', async () => {
  // Longer than what is read at once, and no multiple of four.
  const bytes = Uint8Array.from({ length: 5_000_003 }, (_, place) => (place * 7919) % 251)
  const archive = await packed([
    { path: '导出/图.png', content: new Blob([bytes]) },
    { path: 'a.txt', content: new Blob(['a']) },
  ])
  const files = unzipSync(archive)
  expect(Object.keys(files)).toEqual(['导出/图.png', 'a.txt'])
  expect(Buffer.compare(files['导出/图.png']!, bytes)).toBe(0)
  // The first entry's header begins at byte 0, and its check sum follows a signature of 4 bytes
  // and five fields of 2: 4 + 5 * 2 = 14.
  expect(new DataView(archive.buffer).getUint32(14, true)).toBe(crc32(bytes))
})

test('more files than the old form of the archive can count are all there', async () => {
  const content = new Blob([])
  // Past 0xffff the short end record holds only a marker, and the true count stands in the wide
  // one.
  const archive = await packed(Array.from({ length: 65_540 }, (_, place) => ({ path: `${place}`, content })))
  expect(Object.keys(unzipSync(archive))).toHaveLength(65_540)
}, 120_000)
