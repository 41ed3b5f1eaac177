import syncTexts from '@common/texts/sync'
import type { DataContext } from '../context'
import { insertMemo } from './addMemo'
import { takeBack } from './queue'
import { storeMemo } from './storeMemos'
import { isLive, type MemoRecord } from '../records'

/**
 * Keeps the text of a memo that someone else changed too, as a memo of its own that says so. Where the memo
 * was deleted here, the copy stands in the recycle bin beside it. Call it inside `changeMemos`.
 */
export async function keepConflictCopy(context: DataContext, memo: MemoRecord): Promise<void> {
  const header = syncTexts.texts.conflict_header[context.services.page.language()]
  const copy = await insertMemo(context, { content: header + memo.content, memo_from: memo.memo_from })
  if (isLive(memo)) return
  await takeBack(context, copy.slug, 'create')
  await storeMemo(context, { ...copy, deleted_at: memo.deleted_at, deleted_at_long: memo.deleted_at_long })
}
