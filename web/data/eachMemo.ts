import type { LocalDatabase } from './database'
import type { MemoRecord } from './records'

/** Memos read at a time where all must be read. */
const BATCH = 1000

/** Walks over all memos by their key, without holding more than a batch of them. */
export async function eachMemo(database: LocalDatabase, visit: (memo: MemoRecord) => void): Promise<void> {
  for (let last = 0; ;) {
    const batch = await database.memos.where('id').above(last).limit(BATCH).toArray()
    batch.forEach(visit)
    if (batch.length < BATCH) return
    last = batch.at(-1)!.id!
  }
}
