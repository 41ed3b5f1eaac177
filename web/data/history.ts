/** What the editor saved by itself while a memo was being written. */
import type { DataContext } from './context'
import type { MemoHistoryEntry } from './records'

const KEPT_IN_ANY_CASE = 10
const KEPT_MS = 30 * 24 * 60 * 60 * 1000

/** Keeps a state of the editor, and lets old ones of the same memo go. */
export async function insertHistory(context: DataContext, entry: MemoHistoryEntry): Promise<void> {
  const { database, services } = context
  const oldest = services.environment.clock.now() - KEPT_MS
  await database.transaction('rw', database.history, async () => {
    await database.history.add(entry)
    const entries = await getHistoryBySlug(context, entry.slug)
    const surplus = entries.sort((a, b) => b.timestamp - a.timestamp).slice(KEPT_IN_ANY_CASE)
    const outdated = surplus.filter(({ timestamp }) => timestamp < oldest)
    await database.history.bulkDelete(outdated.map(({ id }) => id!))
  })
}

/** The saved states of a memo, in the order in which they were saved. */
export const getHistoryBySlug = ({ database }: DataContext, slug: string): Promise<MemoHistoryEntry[]> =>
  database.history.where('slug').equals(slug).toArray()
