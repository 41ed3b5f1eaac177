/**
 * Reads a ZIP archive from its directory, one entry at a time, so that an export of gigabytes is never in memory.
 * Nothing in it is trusted: an entry is unpacked only up to the size that it declares, and all of them together only up
 * to what an honest archive of this size could hold.
 */
import { Inflate } from 'fflate'
import { crc32 } from '@common/crc32'
import { breathe } from '@web/services/pacing'
import type { FileEntry } from './paths'
import { ImportProblem } from './problems'

const MEGABYTE = 2 ** 20
const LARGEST_UNPACKED = 512 * MEGABYTE
/** Text shrinks to a tenth, a bomb to a thousandth. */
const allowanceOf = (archive: Blob) => 64 * MEGABYTE + 50 * archive.size
/** So much is inflated at once. It can't become more than a few megabytes. */
const STEP_BYTES = 8192
const LONGEST_NAME = 1024

const SIGNATURE = { end: 0x06054b50, locator64: 0x07064b50, entry: 0x02014b50, header: 0x04034b50 }
const END_BYTES = 22
const LOCATOR_BYTES = 20
/** Stands for a number that needs 64 bits, and is written elsewhere. */
const SEE_ZIP64 = 0xffffffff
const METHOD = { stored: 0, deflated: 8 }

interface Packed {
  path: string
  method: number
  isEncrypted: boolean
  checksum: number
  size: number
  packedSize: number
  offset: number
}

const damaged = () => new ImportProblem('damagedArchive')

async function read(archive: Blob, start: number, length: number) {
  const bytes = new Uint8Array(await archive.slice(start, start + length).arrayBuffer())
  if (bytes.length < length) throw damaged()
  const view = new DataView(bytes.buffer)
  return {
    bytes,
    u16: (place: number) => view.getUint16(place, true),
    u32: (place: number) => view.getUint32(place, true),
    u64: (place: number) => Number(view.getBigUint64(place, true)),
  }
}

/** Whether a file begins as an archive does, whatever it is called. */
export async function isZip(file: Blob): Promise<boolean> {
  const start = await read(file, 0, 4).catch(() => null)
  return start?.u32(0) === SIGNATURE.header
}

async function readDirectory(archive: Blob) {
  const length = Math.min(archive.size, LOCATOR_BYTES + END_BYTES + 0xffff)
  const tail = await read(archive, archive.size - length, length)
  let end = length - END_BYTES
  while (end >= 0 && tail.u32(end) !== SIGNATURE.end) end--
  if (end < 0) throw damaged()
  const locator = end - LOCATOR_BYTES
  if (locator < 0 || tail.u32(locator) !== SIGNATURE.locator64)
    return read(archive, tail.u32(end + 16), tail.u32(end + 12))
  const end64 = await read(archive, tail.u64(locator + 8), 56)
  return read(archive, end64.u64(48), end64.u64(40))
}

/** The flag for UTF-8 says little: Linux and macOS leave it out. Other names are most likely of a Chinese Windows. */
function nameOf(bytes: Uint8Array): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder('gb18030').decode(bytes)
  }
}

async function listEntries(archive: Blob): Promise<Packed[]> {
  const { bytes, u16, u32, u64 } = await readDirectory(archive)
  const entries: Packed[] = []
  for (let place = 0; place < bytes.length; await breathe()) {
    if (u32(place) !== SIGNATURE.entry) throw damaged()
    const nameEnd = place + 46 + u16(place + 28)
    const extrasEnd = nameEnd + u16(place + 30)
    let extra = nameEnd
    while (extra + 4 <= extrasEnd && u16(extra) !== 1) extra += 4 + u16(extra + 2)
    let wide = 0
    const numberAt = (field: number) => (u32(field) === SEE_ZIP64 ? u64(extra + 4 + 8 * wide++) : u32(field))
    entries.push({
      path: nameOf(bytes.subarray(place + 46, nameEnd)).replaceAll('\\', '/'),
      method: u16(place + 10),
      isEncrypted: (u16(place + 8) & 1) === 1,
      checksum: u32(place + 16),
      // In the order of the wide numbers.
      size: numberAt(place + 24),
      packedSize: numberAt(place + 20),
      offset: numberAt(place + 42),
    })
    place = extrasEnd + u16(place + 32)
  }
  return entries.filter(({ path }) => !path.endsWith('/') && path.length <= LONGEST_NAME)
}

async function inflate(packed: Blob, size: number): Promise<Blob> {
  const pieces: Uint8Array<ArrayBuffer>[] = []
  let length = 0
  const inflater = new Inflate((piece) => {
    pieces.push(piece as Uint8Array<ArrayBuffer>)
    length += piece.length
  })
  for (let start = 0; start < packed.size; start += MEGABYTE) {
    const bytes = new Uint8Array(await packed.slice(start, start + MEGABYTE).arrayBuffer())
    for (let step = 0; step < bytes.length; step += STEP_BYTES) {
      inflater.push(bytes.subarray(step, step + STEP_BYTES), start + step + STEP_BYTES >= packed.size)
      if (length > size) throw new ImportProblem('oversizedEntry')
      await breathe()
    }
  }
  if (length < size) throw damaged()
  return new Blob(pieces)
}

async function checksumOf(file: Blob): Promise<number> {
  let checksum = 0
  for (let start = 0; start < file.size; start += MEGABYTE) {
    checksum = crc32(await file.slice(start, start + MEGABYTE).arrayBuffer(), checksum)
    await breathe()
  }
  return checksum
}

const asDamage = (error: unknown) => Promise.reject(error instanceof ImportProblem ? error : damaged())

/** The files of an archive, in its order. */
export async function openZip(archive: Blob): Promise<FileEntry[]> {
  let allowance = allowanceOf(archive)
  const counted = new Set<Packed>()

  async function unpack(entry: Packed): Promise<Blob> {
    const { method, isEncrypted, checksum, size, packedSize, offset } = entry
    if (isEncrypted) throw new ImportProblem('lockedArchive')
    if (!counted.has(entry)) {
      if (size > allowance || (method !== METHOD.stored && size > LARGEST_UNPACKED))
        throw new ImportProblem('oversizedEntry')
      allowance -= size
      counted.add(entry)
    }
    const header = await read(archive, offset, 30)
    if (header.u32(0) !== SIGNATURE.header) throw damaged()
    const start = offset + 30 + header.u16(26) + header.u16(28)
    const packed = archive.slice(start, start + packedSize)
    if (method !== METHOD.deflated && (method !== METHOD.stored || packed.size !== size)) throw damaged()
    const file = method === METHOD.deflated ? await inflate(packed, size) : packed
    if ((await checksumOf(file)) !== checksum) throw damaged()
    return file
  }

  const entries = await listEntries(archive).catch(asDamage)
  return entries.map((entry) => ({ path: entry.path, getFile: () => unpack(entry).catch(asDamage) }))
}
