import type { Outcome } from '@web/services'
import { isUploadable } from '../files/fileLists'
import { logUpload, uploadFile } from '../files/uploadFile'
import { storeAgreedMemo } from '../memos/agreedMemo'
import { storeMemo } from '../memos/storeMemos'
import { isLocalSlug, LEAST_LOCAL_ID, type MemoFile } from '../records'
import { uploadMemoVideo } from '../videos/keptVideos'
import type { SyncRun } from './syncRun'

/** After so many refusals of an attachment the sync no longer starts by itself for it. Each push still tries it. */
const MOST_OWN_TRIES = 5

/** In `notes`: whether this database was searched for forgotten uploads. */
const SEARCHED = 'forgotten-uploads-queued'

/**
 * Queues the memos whose attachments wait while nothing else of them does. Earlier versions of the client gave an
 * attachment up when it was refused, and told nobody. This one never does, so it looks once. Answers whether there are any.
 */
export async function queueForgottenUploads(run: SyncRun): Promise<boolean> {
  const { context } = run
  const { files, memos, memo_actions, memo_content_histories, notes } = context.database
  if (await notes.get(SEARCHED)) return false
  const slugs = new Set<string>()
  // One after the other: they hold whole pictures.
  for (const id of await files.where('id').aboveOrEqual(LEAST_LOCAL_ID).primaryKeys()) {
    const file = await files.get(id)
    if (file?.parent_slug && isUploadable(file) && !isLocalSlug(file.parent_slug)) slugs.add(file.parent_slug)
  }
  return run.change(async () => {
    let isAny = false
    for (const slug of slugs) {
      const rows = [memo_actions, memo_content_histories].map((table) =>
        table.where('slug').equals(slug).count(),
      )
      // Whatever waits of it brings its attachments too.
      const isWaiting = (await Promise.all(rows)).some(Boolean)
      const memo = isWaiting ? undefined : await memos.where('slug').equals(slug).first()
      if (!memo) continue
      await storeAgreedMemo(context, memo)
      isAny = true
    }
    await notes.put({ key: SEARCHED, value: true })
    return isAny
  })
}

/** Uploads what was attached to a memo while it was offline. The memo itself does not wait for failures. */
export async function uploadAttachments(run: SyncRun, slug: string): Promise<void> {
  const memo = await run.context.database.memos.where('slug').equals(slug).first()
  const waiting = memo?.files?.filter(isUploadable) ?? []
  if (run.isStoreSilent) {
    run.hasFailures ||= waiting.length > 0
    return
  }
  await Promise.all(waiting.map((file) => uploadAttachment(run, memo!.id!, file)))
}

async function uploadVideo({ context, signal }: SyncRun, requestId: string): Promise<Outcome<MemoFile>> {
  const result = await uploadMemoVideo(context, { requestId, signal })
  if (result.ok) return { kind: 'done', data: result.file, message: '' }
  const message = result.errorCode
  return result.canWait
    ? { kind: 'failed', reason: 'no-answer', message }
    : { kind: 'refused', code: -1, message, data: null }
}

async function uploadAttachment(run: SyncRun, memoId: number, file: MemoFile): Promise<void> {
  const { context, signal } = run
  const { database } = context
  const memo = file.parent_slug
  const answer = file.videoRequestId
    ? await uploadVideo(run, file.videoRequestId)
    : await uploadFile(context, { file: file.file!, memo, signal })
  if (file.videoRequestId && answer.kind !== 'done')
    logUpload(context, { file, memo, signal }, 'video', answer)
  run.isStoreSilent ||= answer.kind === 'failed' && answer.reason === 'no-answer' && !file.videoRequestId
  const refusals = (file.refusals ?? 0) + 1
  // Nothing else may ask for a sync for a long time.
  run.hasFailures ||= answer.kind === 'failed' || (answer.kind === 'refused' && refusals < MOST_OWN_TRIES)
  if (answer.kind === 'failed') return
  await run.change(async () => {
    // As it is now: the user may have gone on writing, or taken the attachment away.
    const memo = await database.memos.get(memoId)
    if (!memo?.files?.some(({ id }) => id === file.id)) return
    const changed = answer.kind === 'done' ? answer.data : { ...file, refusals }
    const files = memo.files.map((other) => (other.id === file.id ? { ...changed } : other))
    await database.files.delete(file.id)
    await storeMemo(context, { ...memo, files })
  })
}
