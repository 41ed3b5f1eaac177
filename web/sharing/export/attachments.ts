/** The attachments of an export: what each is called there, and bringing them in. */
import { batchesOf } from '@common/batches'
import { safeFileName } from '@common/fileNames'
import { isAudioFile, isVideoFile } from '@common/memos/mediaFiles'
import { DBUtil, isFileExpire, isLocal, type MemoFile } from '@web/data'
import { environment } from '@web/services'
import { untilCancelled } from './exportRun'
import { isLackOfRoom } from './shortfall'

const MAX_CONCURRENT_DOWNLOADS = 3
/** So many addresses are renewed by one request, right before they are needed: a long export outlasts them. */
const BATCH_SIZE = 200

export interface Attachment {
  /** Beside the document, with "/" between folders. */
  path: string
  kind: 'image' | 'audio' | 'video' | 'file'
  file: MemoFile
}

/** The name of a file in the export. It never leads out of it, and never takes the document's place. */
export function exportFileName({ path, id, name }: Pick<MemoFile, 'path' | 'id' | 'name'>): string {
  // A local id has three hundred digits, of which the first tell it from the others.
  const number = isLocal(id) ? `unsynced/${id.toString(36).slice(0, 10)}` : String(id)
  const parts = (path ?? '').split('/').filter(Boolean)
  const isPlain =
    parts.length > 0 && parts.every((part) => part === safeFileName(part) && !/的笔记\.|\.part$/.test(part))
  const whole = isPlain ? parts.join('/') : number + (/\.[a-z0-9]{1,5}$/i.exec(name ?? '')?.[0] ?? '')
  return whole.slice(whole.lastIndexOf('/') + 1).includes('.') ? whole : `${whole}.jpg`
}

function kindOf(file: MemoFile): Attachment['kind'] {
  if (isAudioFile(file) || file.type.startsWith('audio/')) return 'audio'
  if (isVideoFile(file) || file.type === 'live_photo') return 'video'
  return file.type === 'file' ? 'file' : 'image'
}

export const attachmentOf = (file: MemoFile): Attachment => ({
  path: exportFileName(file),
  kind: kindOf(file),
  file,
})

/** As the document refers to it. */
export const addressOf = ({ path }: Attachment): string =>
  path.replace(/[%?#\s"'()<>&]/g, (sign) =>
    /['()]/.test(sign) ? `%${sign.charCodeAt(0).toString(16)}` : encodeURIComponent(sign),
  )

/** Where the attachments of an export go. */
export interface AttachmentStore {
  has(path: string): boolean | Promise<boolean>
  /** From the file itself where it was never uploaded, else from its address. Rejects unless it is whole. */
  take(source: Blob | string, path: string): Promise<void>
}

/** Brings what the store doesn't have yet, a few at a time, and remembers what it could not get. */
export class AttachmentFetcher {
  readonly missing = new Set<string>()
  isDiskFull = false

  constructor(
    private readonly store: AttachmentStore,
    private readonly signal: AbortSignal,
  ) {}

  /** Those that the store lacks, each once. */
  async absent(attachments: readonly Attachment[]): Promise<Attachment[]> {
    const absent = new Map<string, Attachment>()
    for (const batch of batchesOf(attachments, BATCH_SIZE)) {
      const asked = Promise.all(batch.map(({ path }) => this.store.has(path)))
      const isThere = await untilCancelled(asked, this.signal)
      for (const [place, one] of batch.entries()) if (!isThere[place]) absent.set(one.path, one)
    }
    return [...absent.values()]
  }

  /** `memos` are the attachments of one memo each. `onWhole` is called for each memo that has all of them. */
  async fetch(memos: readonly Attachment[][], absent: readonly Attachment[], onWhole: () => void) {
    const open = new Set(absent.map(({ path }) => path))
    const waiting = new Map<string, Attachment[][]>()
    const isWhole = (memo: Attachment[]) => !memo.some(({ path }) => open.has(path))
    for (const memo of memos) {
      if (isWhole(memo)) onWhole()
      else
        for (const path of new Set(memo.map((one) => one.path)))
          waiting.set(path, [...(waiting.get(path) ?? []), memo])
    }
    const onTaken = (path: string) => {
      open.delete(path)
      this.missing.delete(path)
      for (const memo of waiting.get(path) ?? []) if (isWhole(memo)) onWhole()
    }

    for (const batch of batchesOf(absent, BATCH_SIZE)) {
      const now = environment.clock.now()
      const renewed = await this.renewed(batch.filter(({ file }) => isFileExpire(file, now)))
      const first = batch.map((one) => ({ path: one.path, source: renewed.get(one) ?? sourceOf(one.file) }))
      await this.takeAll(first, onTaken)

      // The service may hold an address for expired that our clock doesn't.
      const failed = batch.filter((one) => open.has(one.path) && !renewed.has(one))
      const second = [...(await this.renewed(failed))].filter(([{ file }, url]) => url !== sourceOf(file))
      await this.takeAll(
        second.map(([{ path }, source]) => ({ path, source })),
        onTaken,
      )
    }
    for (const path of open) this.missing.add(path)
  }

  private async renewed(attachments: readonly Attachment[]): Promise<Map<Attachment, string>> {
    const known = attachments.filter(({ file }) => !isLocal(file.id))
    if (!known.length) return new Map()
    const fresh = await untilCancelled(DBUtil.refreshFiles(known.map(({ file }) => file)), this.signal)
    const urls = new Map(fresh.map(({ id, url }) => [id, url]))
    return new Map(known.flatMap((one) => (urls.get(one.file.id) ? [[one, urls.get(one.file.id)!]] : [])))
  }

  private async takeAll(wishes: { path: string; source?: Blob | string }[], onTaken: (path: string) => void) {
    const queue = wishes.values()
    const work = async () => {
      for (const { path, source } of queue) {
        this.signal.throwIfAborted()
        try {
          if (!source) throw new Error('File missing url')
          await this.store.take(source, path)
          onTaken(path)
        } catch (error) {
          this.isDiskFull ||= isLackOfRoom(error)
          if (!this.signal.aborted) console.warn('Download error:', path, (error as Error)?.message)
        }
      }
    }
    await untilCancelled(Promise.all(Array.from({ length: MAX_CONCURRENT_DOWNLOADS }, work)), this.signal)
  }
}

const sourceOf = ({ file, url }: MemoFile) => (file instanceof Blob ? file : url)
