/**
 * Unpacks a ZIP archive of the application's files. It comes without a checksum of its own, so each file is held
 * against the one that the archive's directory names; the library that the pages use skips that.
 */
import { createHash } from 'node:crypto'
import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { promisify } from 'node:util'
import { crc32, inflateRaw } from 'node:zlib'

const END_OF_DIRECTORY = Buffer.from('PK\x05\x06', 'latin1')
const DIRECTORY_ENTRY = 0x02014b50
const STORED = 0
const RUNNABLE = 0o111

interface Entry {
  name: string
  isPacked: boolean
  isRunnable: boolean
  checksum: number
  size: number
  data: Buffer
}

function readEntries(archive: Buffer): Entry[] {
  const end = archive.lastIndexOf(END_OF_DIRECTORY)
  if (end < 0) throw new Error('The archive is cut off')
  let at = archive.readUInt32LE(end + 16)
  const entries = Array.from({ length: archive.readUInt16LE(end + 10) }, (): Entry => {
    const entry = archive.subarray(at)
    if (entry.readUInt32LE(0) !== DIRECTORY_ENTRY) throw new Error('The directory of the archive is damaged')
    const name = entry.subarray(46, 46 + entry.readUInt16LE(28))
    at += 46 + name.length + entry.readUInt16LE(30) + entry.readUInt16LE(32)
    const local = archive.subarray(entry.readUInt32LE(42))
    // No checksum covers a name, but it stands there twice.
    if (!name.equals(local.subarray(30, 30 + local.readUInt16LE(26))))
      throw new Error('A name in the archive is damaged')
    const start = 30 + name.length + local.readUInt16LE(28)
    return {
      name: name.toString(),
      isPacked: entry.readUInt16LE(10) !== STORED,
      isRunnable: (entry.readUInt16LE(40) & RUNNABLE) !== 0,
      checksum: entry.readUInt32LE(16),
      size: entry.readUInt32LE(24),
      data: local.subarray(start, start + entry.readUInt32LE(20)),
    }
  })
  if (at !== end) throw new Error('The directory of the archive is damaged')
  return entries
}

/** Also by the rules of Windows, which takes "\" for "/", "C:" for a drive and ".. " for "..". */
const leadsOut = (name: string): boolean =>
  /^\/|[\\:\0]/.test(name) || name.split('/').some((part) => /^[. ]+$/.test(part))

export const checksumOf = (content: Uint8Array): string => createHash('sha256').update(content).digest('hex')

/** The checksum of each file, by its path inside the folder. */
export type Checksums = ReadonlyMap<string, string>

/** Links become plain files: nothing is written through one. */
export async function unpackArchive(path: string, folder: string): Promise<Checksums> {
  const entries = readEntries(await readFile(path))
  const stray = entries.find(({ name }) => leadsOut(name))
  if (stray) throw new Error(`An entry leads out of the folder: ${stray.name}`)
  const files = entries.filter(({ name }) => !name.endsWith('/'))
  if (files.length === 0) throw new Error('The archive is empty')
  const checksums = new Map<string, string>()
  for (const { name, isPacked, isRunnable, checksum, size, data } of files) {
    const content = isPacked ? await promisify(inflateRaw)(data, { maxOutputLength: size + 1 }) : data
    if (content.length !== size || crc32(content) !== checksum) throw new Error(`A file is damaged: ${name}`)
    await mkdir(dirname(join(folder, name)), { recursive: true })
    await writeFile(join(folder, name), content, { mode: isRunnable ? 0o755 : 0o644 })
    checksums.set(name, checksumOf(content))
  }
  return checksums
}
