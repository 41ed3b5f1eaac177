import { createHmac, randomBytes } from 'node:crypto'
import {
  chmodSync,
  linkSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import type { Server } from 'node:http'
import { join } from 'node:path'
import { listen } from '../http/server'

/**
 * One process owns a data folder. What proves it is the port that the folder names: the system gives a port to
 * one process alone and takes it back when that process ends, however it ends. So nothing a crash leaves behind
 * keeps the next start out.
 *
 *   no port named yet      -> take one, write it down; whoever writes first owns the folder
 *   the port is free       -> its last owner is gone: take it
 *   it answers with proof  -> the service runs already
 *   another program has it -> take a new one
 *
 * The port stays the same over the years, because clients keep addresses of attachments with it.
 */

interface FolderFile {
  port: number
  /** Known to the owner of the folder alone. It proves who answers at the port. */
  key: string
  /** Where the client's pages were served lately. */
  pageOrigins: string[]
}

/** A port's owner answers at once; a stranger may never do. */
const PROOF_WAIT_MS = 3000
const ATTEMPTS = 20
const ATTEMPT_PAUSE_MS = 150
const KEPT_PAGE_ORIGINS = 8

export class FolderInUse extends Error {
  constructor(readonly address: string) {
    super(`The service runs already: ${address}`)
  }
}

export interface OwnedFolder {
  port: number
  key: string
  pageOrigins: readonly string[]
  rememberPageOrigin(origin: string): void
}

/** Lets the server listen as the owner of the folder, or throws `FolderInUse`. A port of 0 means the usual one. */
export async function claimFolder(folder: string, port: number, server: Server): Promise<OwnedFolder> {
  makePrivate(folder)
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    const known = readFolderFile(folder)
    if (known && (await provesItself(known))) throw new FolderInUse(`http://127.0.0.1:${known.port}`)
    const wanted = port || known?.port || 0
    const taken = (await listen(server, wanted)) ?? (port ? null : known && (await listen(server, 0)))
    if (taken !== null) {
      const file = { key: randomBytes(32).toString('base64url'), pageOrigins: [], ...known, port: taken }
      if (writeFolderFile(folder, file, known !== null)) return owned(folder, file)
      await new Promise((resolve) => server.close(resolve))
    }
    // Another start was faster by a moment, and will answer soon.
    await new Promise((resolve) => setTimeout(resolve, ATTEMPT_PAUSE_MS))
  }
  throw new Error(port ? `Port ${port} is in use by another program` : `No port could be had for ${folder}`)
}

/** What the owner answers to a challenge. */
export const proofOf = (key: string, challenge: string): string =>
  createHmac('sha256', key).update(`owner ${challenge}`).digest('base64url')

export const PROOF_PATH = '/_owner'

async function provesItself({ port, key }: FolderFile): Promise<boolean> {
  const challenge = randomBytes(16).toString('base64url')
  try {
    const response = await fetch(`http://127.0.0.1:${port}${PROOF_PATH}?challenge=${challenge}`, {
      signal: AbortSignal.timeout(PROOF_WAIT_MS),
    })
    return (await response.text()) === proofOf(key, challenge)
  } catch {
    return false
  }
}

function owned(folder: string, file: FolderFile): OwnedFolder {
  // The database marks its file as open with a folder beside it, which a killed process leaves there.
  rmSync(join(folder, 'kovra.db.lock'), { recursive: true, force: true })
  return {
    ...file,
    rememberPageOrigin(origin) {
      file.pageOrigins = [origin, ...file.pageOrigins.filter((known) => known !== origin)].slice(
        0,
        KEPT_PAGE_ORIGINS,
      )
      writeFolderFile(folder, file, true)
    },
  }
}

/** The folder is its owner's alone. One that others may read is only changed when nobody else uses it. */
function makePrivate(folder: string): void {
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  if (process.platform === 'win32' || (statSync(folder).mode & 0o077) === 0) return
  if (readdirSync(folder).length > 0 && !readFolderFile(folder))
    throw new Error(`Other users can read ${folder}, and it holds other files. Name a folder of its own.`)
  chmodSync(folder, 0o700)
}

const fileOf = (folder: string) => join(folder, 'service.json')

function readFolderFile(folder: string): FolderFile | null {
  try {
    return JSON.parse(readFileSync(fileOf(folder), 'utf8')) as FolderFile
  } catch {
    return null
  }
}

/** Puts a whole file in place at once. Answers false when it is there already and may not be replaced. */
function writeFolderFile(folder: string, file: FolderFile, isKnown: boolean): boolean {
  const fresh = join(folder, `service.${process.pid}.new`)
  writeFileSync(fresh, JSON.stringify(file), { mode: 0o600 })
  try {
    if (isKnown) renameSync(fresh, fileOf(folder))
    else linkSync(fresh, fileOf(folder))
    return true
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false
    throw error
  } finally {
    rmSync(fresh, { force: true })
  }
}
