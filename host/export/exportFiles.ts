/**
 * Writes the files of exports. Each grows under a second name and gets its own only when it is whole and on the
 * disk: whatever ends the client, a later run may trust every file that it finds.
 */
import { rmSync } from 'node:fs'
import { mkdir, open, rename, rm, stat, type FileHandle } from 'node:fs/promises'
import { dirname } from 'node:path'
import { isText, listOf } from '@common/checks'
import { download, type Answered } from '@common/downloads'
import type { StoreManager } from '../settings'
import { mendPdfText } from './pdfText'
import { isBelow } from './pickedPlaces'

const unfinished = (path: string) => `${path}.part`
/** A page that is to become a PDF, and its print. */
const allUnfinished = (path: string) => [unfinished(path), unfinished(unfinished(path))]

const SETTING = 'unfinishedExports'

export interface ExportTools {
  fetch: (address: string, signal: AbortSignal) => Promise<Answered>
  printPdf: (page: string, target: string) => Promise<void>
}

export class ExportFiles {
  private readonly downloads = new Map<string, { stop: AbortController; ended: Promise<unknown> }>()
  /** Files that wait for further pieces. The settings name them too, for the start after a crash. */
  private readonly begun: Set<string>

  constructor(
    private readonly tools: ExportTools,
    private readonly store: StoreManager,
  ) {
    this.begun = new Set(store.get(SETTING, [], listOf(isText)))
    for (const path of this.begun) void this.remove(path).catch(() => undefined)
  }

  async writePiece(
    path: string,
    bytes: Uint8Array,
    { offset = 0, hasMore = false, asPdf = false },
  ): Promise<void> {
    await this.orRemoved(path, async () => {
      if (offset && (await stat(unfinished(path))).size !== offset) throw new Error('A piece is missing')
      const file = offset ? await open(unfinished(path), 'a') : await this.begin(path)
      try {
        await file.writeFile(bytes)
        if (!hasMore) await file.datasync()
      } finally {
        await file.close()
      }
      if (hasMore) return
      if (asPdf) await this.print(path)
      await this.finish(path)
    })
  }

  async download(path: string, address: string, timeout?: number): Promise<void> {
    const before = this.downloads.get(path)
    const stop = new AbortController()
    const done = (async () => {
      // A page that was loaded anew has left this one behind.
      before?.stop.abort()
      await before?.ended
      await this.orRemoved(path, async () => {
        const file = await this.begin(path)
        try {
          const ask = (signal: AbortSignal) => this.tools.fetch(address, signal)
          await download(ask, (piece) => file.writeFile(piece), { signal: stop.signal, timeout })
          await file.datasync()
        } finally {
          await file.close()
        }
        await this.finish(path)
      })
    })()
    const entry = { stop, ended: done.catch(() => undefined) }
    this.downloads.set(path, entry)
    await done.finally(() => this.downloads.get(path) === entry && this.downloads.delete(path))
  }

  async cancel(folder: string): Promise<void> {
    const running = [...this.downloads].filter(([path]) => isBelow(folder, path))
    for (const [, { stop }] of running) stop.abort()
    await Promise.all(running.map(([, { ended }]) => ended))
    for (const path of this.begun) if (isBelow(folder, path)) await this.remove(path)
  }

  /** The client ends, and waits for nothing. */
  removeAtExit(): void {
    for (const file of [...this.begun].flatMap(allUnfinished))
      try {
        rmSync(file, { force: true })
      } catch {
        // The next start tries again.
      }
  }

  private async begin(path: string): Promise<FileHandle> {
    await mkdir(dirname(path), { recursive: true })
    // What stands under that name may be a link that leads elsewhere.
    await this.remove(path)
    this.store.set(SETTING, [...this.begun.add(path)])
    return open(unfinished(path), 'wx')
  }

  private async print(path: string): Promise<void> {
    const print = unfinished(unfinished(path))
    try {
      await rm(print, { force: true })
      await this.tools.printPdf(unfinished(path), print)
      await mendPdfText(print)
      if (!this.begun.has(path)) throw new Error('The export was cancelled')
      await rename(print, unfinished(path))
    } finally {
      await rm(print, { force: true })
    }
  }

  private async finish(path: string): Promise<void> {
    await rename(unfinished(path), path)
    this.forget(path)
  }

  private async remove(path: string): Promise<void> {
    this.forget(path)
    for (const file of allUnfinished(path)) await rm(file, { force: true })
  }

  private forget(path: string): void {
    if (this.begun.delete(path)) this.store.set(SETTING, [...this.begun])
  }

  private async orRemoved(path: string, write: () => Promise<void>): Promise<void> {
    try {
      await write()
    } catch (error) {
      await this.remove(path).catch(() => undefined)
      throw error
    }
  }
}
