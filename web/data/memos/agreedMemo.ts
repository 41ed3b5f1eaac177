import type { DataContext } from '../context'
import { isUploadable } from '../files/fileLists'
import type { MemoRecord } from '../records'
import { setKnownVersion } from './knownVersions'
import { queueUploads } from './queue'
import { storeMemo } from './storeMemos'

/**
 * Stores a memo that holds what the service holds. Attachments that are not uploaded yet follow with an edit.
 * Call it inside `changeMemos`.
 */
export async function storeAgreedMemo(context: DataContext, memo: MemoRecord): Promise<void> {
  await storeMemo(context, memo)
  const hasUploads = !!memo.files?.some(isUploadable)
  await setKnownVersion(context.database, memo.slug, hasUploads ? memo : null)
  if (hasUploads) await queueUploads(context, memo)
}
