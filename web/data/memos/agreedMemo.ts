import type { DataContext } from '../context'
import { isUploadable } from '../files/fileLists'
import type { MemoRecord } from '../records'
import { deleteRowsWith } from '../rowsWith'
import { setKnownVersion } from './knownVersions'
import { queueUploads } from './queue'
import { storeMemos } from './storeMemos'

/**
 * Stores memos that hold what the service holds. Attachments that are not uploaded yet follow with an edit.
 * Call it inside `changeMemos`.
 */
export async function storeAgreedMemos(context: DataContext, memos: readonly MemoRecord[]): Promise<void> {
  await storeMemos(context, memos)
  const slugs = memos.map(({ slug }) => slug)
  await deleteRowsWith(context.database.memo_content_histories, 'slug', slugs)
  for (const memo of memos.filter(({ files }) => files?.some(isUploadable))) {
    await setKnownVersion(context.database, memo.slug, memo)
    await queueUploads(context, memo)
  }
}

export const storeAgreedMemo = (context: DataContext, memo: MemoRecord): Promise<void> =>
  storeAgreedMemos(context, [memo])
