import type { DataContext } from '../context'
import { prepareMemos } from '../preparation'
import type { MemoRecord } from '../records'
import { rowsWith } from '../rowsWith'

declare module '@web/services/eventBus' {
  interface BusEvents {
    /** A memo changed: whoever shows it takes this record. */
    'memo-updated': MemoRecord
    /** So many changed that nobody tells of each. Lists hear "memo-list-updated" besides. */
    'many-memos-updated': void
  }
}

/** Reads memos as they are now and hands them to whoever shows them. */
export async function announceMemos(context: DataContext, slugs: readonly string[]): Promise<void> {
  const memos = await rowsWith(context.database.memos, 'slug', slugs)
  await prepareMemos(context, memos)
  for (const memo of memos) context.tell('memo-updated', memo)
}
