/** The attachments of an archive, kept in the local database until it is whole: the next run fetches only the rest. */
import { download } from '@common/downloads'
import { DBUtil } from '@web/data'
import type { AttachmentStore } from '../attachments'

/** So much of a download is gathered in the page's own memory. */
const GATHERED_BYTES = 8 * 1024 * 1024

async function read(source: Blob | string, signal: AbortSignal): Promise<Blob> {
  const blobs: Blob[] = []
  let pieces: BlobPart[] = []
  let size = 0
  await download(
    async (stop) =>
      source instanceof Blob ? new Response(source) : fetch(source, { signal: stop, cache: 'no-store' }),
    (piece) => {
      pieces.push(piece)
      if ((size += piece.length) < GATHERED_BYTES) return
      blobs.push(new Blob(pieces))
      ;[pieces, size] = [[], 0]
    },
    { signal },
  )
  return new Blob([...blobs, ...pieces])
}

export interface KeptFiles extends AttachmentStore {
  get(path: string): Blob | undefined
  /** For this archive alone: the next run asks for the file itself again. */
  takeSmaller(address: string, path: string): Promise<void>
}

export async function openKeptFiles(signal: AbortSignal): Promise<KeptFiles> {
  const { zipCache } = await DBUtil.getZipCache()
  const files = new Map(
    zipCache.flatMap(({ id, file }) => (file instanceof Blob ? [[id, file] as const] : [])),
  )
  return {
    has: (path) => files.has(path),
    get: (path) => files.get(path),
    async take(source, path) {
      const content = await read(source, signal)
      signal.throwIfAborted()
      // What comes back from the database lies on the disk. Where that has no room, memory must do.
      const kept = await DBUtil.saveZipCache(path, content, path).catch(() => undefined)
      files.set(path, kept?.file instanceof Blob ? kept.file : content)
    },
    async takeSmaller(address, path) {
      files.set(path, await read(address, signal))
    },
  }
}
