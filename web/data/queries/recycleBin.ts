import { todayLong } from '@common/dates'
import { Dexie, type Collection } from 'dexie'
import type { DataContext } from '../context'
import { prepareMemos } from '../preparation'
import type { MemoRecord } from '../records'
import type { MemoPage } from './getMemos'

/** How long a deleted memo can be brought back. */
export const BIN_KEEPS_SECONDS = 30 * 24 * 60 * 60

/** All memos in the recycle bin, latest deletion first. */
export function binnedMemos({ database, services }: DataContext): Collection<MemoRecord, number> {
  const oldest = todayLong(services.environment.clock.now()) - BIN_KEEPS_SECONDS
  return database.memos.where('[deleted_at_long+created_at_long]').above([oldest, Dexie.maxKey]).reverse()
}

/** A page of the recycle bin. */
export async function getDeletedMemos(context: DataContext, offset = 0, limit = Infinity): Promise<MemoPage> {
  const [total, memos] = await Promise.all([
    binnedMemos(context).count(),
    binnedMemos(context).offset(offset).limit(limit).toArray(),
  ])
  await prepareMemos(context, memos)
  return { total, memos }
}
