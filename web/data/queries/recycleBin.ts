import { todayLong } from '@common/dates'
import { Dexie } from 'dexie'
import type { DataContext } from '../context'
import { prepareMemos } from '../preparation'
import type { MemoRecord } from '../records'
import type { MemoPage } from './getMemos'

/** How long a deleted memo can be brought back. */
export const BIN_KEEPS_SECONDS = 30 * 24 * 60 * 60

/** All memos in the recycle bin, latest deletion first. */
export function binnedMemos({ database, services }: DataContext): Promise<MemoRecord[]> {
  const oldest = todayLong(services.environment.clock.now()) - BIN_KEEPS_SECONDS
  return database.memos
    .where('[deleted_at_long+created_at_long]')
    .above([oldest, Dexie.maxKey])
    .reverse()
    .toArray()
}

/** A page of the recycle bin. */
export async function getDeletedMemos(context: DataContext, offset = 0, limit = Infinity): Promise<MemoPage> {
  const binned = await binnedMemos(context)
  const memos = binned.slice(offset, offset + limit)
  await prepareMemos(context, memos)
  return { total: binned.length, memos }
}
