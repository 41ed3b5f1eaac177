import { plainFieldsOf, type PlainFields } from '@common/memos/plainFields'
import syncTexts from '@common/texts/sync'
import type { DataContext } from '../context'
import { type Attachment, fieldsFor } from '../files/fileLists'
import { insertMemo } from './addMemo'
import { takeBack } from './queue'
import { storeMemo } from './storeMemos'
import { isLive, type MemoRecord } from '../records'

/** Keeps a text that lost its place as a memo of its own that says so. Call it inside `changeMemos`. */
export function insertCopy(
  context: DataContext,
  memo: Pick<MemoRecord, 'content' | keyof PlainFields>,
  attachments: readonly Attachment[],
): Promise<MemoRecord> {
  const header = syncTexts.texts.conflict_header[context.services.page.language()]
  const content = header + memo.content
  return insertMemo(context, { content, ...plainFieldsOf(memo), ...fieldsFor(attachments) })
}

/**
 * Keeps the text of a memo that someone else changed too, as a memo of its own that says so. Where the memo
 * was deleted here, the copy stands in the recycle bin beside it. Attachments stay with the memo, unless they are
 * given: then they have no other place. Call it inside `changeMemos`.
 */
export async function keepConflictCopy(
  context: DataContext,
  memo: MemoRecord,
  attachments: readonly Attachment[] = [],
): Promise<MemoRecord> {
  const copy = await insertCopy(context, memo, attachments)
  if (isLive(memo)) return copy
  await takeBack(context, copy.slug, 'create')
  await storeMemo(context, { ...copy, deleted_at: memo.deleted_at, deleted_at_long: memo.deleted_at_long })
  return copy
}
