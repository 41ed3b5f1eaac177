/**
 * On a full disk the web view can't open what pages have stored: the client would come up signed out, without a note.
 * So the user's data folder keeps some space for that, and gives it back when the disk has none left. For Node.js
 * programs only.
 */
import { randomBytes } from 'node:crypto'
import { existsSync, rmSync, statfsSync, statSync, truncateSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'

const MEGABYTE = 1024 * 1024
const RESERVED = 16 * MEGABYTE
/** The databases can't be opened safely with less. */
const LEAST = MEGABYTE
const LENT = 4 * MEGABYTE

const fileIn = (folder: string) => join(folder, 'reserved-space')

function freeBytes(folder: string): number {
  try {
    const { blocks, bavail, bsize } = statfsSync(folder)
    return blocks > 0 ? bavail * bsize : Infinity
  } catch {
    // The folder isn't there yet, or its disk doesn't say.
    return Infinity
  }
}

/** Answers whether there is room to open the data. */
export function releaseSpace(folder: string): boolean {
  if (freeBytes(folder) < RESERVED) rmSync(fileIn(folder), { force: true })
  return freeBytes(folder) >= LEAST
}

/**
 * Makes room for the last words of pages that are about to close. The rest of the reserve stays for the next start. Answers
 * whether the disk was full.
 */
export function lendSpace(folder: string): boolean {
  if (freeBytes(folder) >= LEAST) return false
  const file = fileIn(folder)
  if (existsSync(file)) truncateSync(file, Math.max(0, statSync(file).size - LENT))
  return true
}

export async function reserveSpace(folder: string): Promise<void> {
  const file = fileIn(folder)
  const isWhole = existsSync(file) && statSync(file).size >= RESERVED
  if (isWhole || freeBytes(folder) < 4 * RESERVED) return
  // Some disks would store zeros without taking any space.
  await writeFile(file, randomBytes(RESERVED), { mode: 0o600 }).catch(() => rmSync(file, { force: true }))
}
