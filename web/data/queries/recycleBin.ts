import { todayLong } from '@common/dates'
import { Dexie, type Collection } from 'dexie'
import { DAY_SECONDS } from '@common/durations'
import type { DataContext } from '../context'
import { prepareMemos } from '../preparation'
import { isLive, type MemoRecord } from '../records'
import type { MemoPage } from './getMemos'

/** How long a deleted memo can be brought back. */
const BIN_KEEPS_SECONDS = 30 * DAY_SECONDS

const oldestDeletion = ({ services }: DataContext) =>
  todayLong(services.environment.clock.now()) - BIN_KEEPS_SECONDS

/** All memos in the recycle bin, latest deletion first. */
const binnedMemos = (context: DataContext): Collection<MemoRecord, number> =>
  context.database.memos
    .where('[deleted_at_long+created_at_long]')
    .above([oldestDeletion(context), Dexie.maxKey])
    .reverse()

/** What is in the recycle bin now: a question about emptying it counts these, and `clearRecycle` gets them. */
export const listRecycle = (context: DataContext): Promise<MemoRecord[]> => binnedMemos(context).toArray()

/** Whether the memo is neither in the bin nor with the others, but gone for good. */
export const isPurged = (context: DataContext, memo: MemoRecord): boolean =>
  !isLive(memo) && memo.deleted_at_long <= oldestDeletion(context)

/** A page of the recycle bin. */
export async function getDeletedMemos(context: DataContext, offset = 0, limit = Infinity): Promise<MemoPage> {
  const [total, memos] = await Promise.all([
    binnedMemos(context).count(),
    binnedMemos(context).offset(offset).limit(limit).toArray(),
  ])
  await prepareMemos(context, memos)
  return { total, memos }
}
