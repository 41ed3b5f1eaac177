import type { Outcome } from '@web/services'
import { isUploadable } from '../files/fileLists'
import { uploadFile } from '../files/uploadFile'
import { storeMemo } from '../memos/storeMemos'
import type { MemoFile } from '../records'
import { uploadMemoVideo } from '../videos/keptVideos'
import type { SyncRun } from './syncRun'

/** Uploads what was attached to a memo while it was offline. The memo itself does not wait for failures. */
export async function uploadAttachments(run: SyncRun, slug: string): Promise<void> {
  const memo = await run.context.database.memos.where('slug').equals(slug).first()
  const waiting = memo?.files?.filter(isUploadable) ?? []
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
  const { services, database } = context
  const answer = file.videoRequestId
    ? await uploadVideo(run, file.videoRequestId)
    : await uploadFile(context, { file: file.file!, signal })
  // Nothing else may ask for a sync for a long time.
  run.hasFailures ||= answer.kind !== 'done'
  if (answer.kind === 'failed') {
    services.environment.log.warn('上传失败,跳过这个文件', answer.message)
    return
  }
  await run.change(async () => {
    // As it is now: the user may have gone on writing, or taken the attachment away.
    const memo = await database.memos.get(memoId)
    if (!memo?.files?.some(({ id }) => id === file.id)) return
    const changed = answer.kind === 'done' ? answer.data : { ...file, refusals: (file.refusals ?? 0) + 1 }
    const files = memo.files.map((other) => (other.id === file.id ? { ...changed } : other))
    await database.files.delete(file.id)
    await storeMemo(context, { ...memo, files })
  })
}
