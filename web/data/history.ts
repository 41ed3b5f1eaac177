/** What the editor saved by itself while a memo was being written. */
import { DAY_MS } from '@common/durations'
import type { DataContext } from './context'
import { isLocalSlug, type MemoHistoryEntry } from './records'

const KEPT_IN_ANY_CASE = 10
const KEPT_MS = 30 * DAY_MS

/**
 * Keeps a state of the editor, and lets old ones of the same memo go. With the `id` of an earlier state it takes
 * that one's place. Answers its own.
 */
export async function insertHistory(context: DataContext, entry: MemoHistoryEntry): Promise<number> {
  const { database, services } = context
  const oldest = services.environment.clock.now() - KEPT_MS
  return database.transaction('rw', database.history, database.memos, async () => {
    const slug = await currentSlug(context, entry.slug)
    const id = await database.history.put({ ...entry, slug })
    if (entry.id) return id
    const entries = await getHistoryBySlug(context, slug)
    const surplus = entries.sort((a, b) => b.timestamp - a.timestamp).slice(KEPT_IN_ANY_CASE)
    const outdated = surplus.filter(({ timestamp }) => timestamp < oldest)
    await database.history.bulkDelete(outdated.map(({ id }) => id!))
    return id
  })
}

/** Keeps the text of a memo that another is about to replace as a whole, or that of an edit which is given up. */
export const keepReplacedText = (
  context: DataContext,
  { slug, content }: Pick<MemoHistoryEntry, 'slug' | 'content'>,
  replacement?: string,
): Promise<number> =>
  insertHistory(context, {
    slug,
    content,
    timestamp: context.services.environment.clock.now(),
    isReplaced: true,
    replacement,
  })

/** The saved states of a memo, in the order in which they were saved. */
export const getHistoryBySlug = async (context: DataContext, slug: string): Promise<MemoHistoryEntry[]> =>
  context.database.history
    .where('slug')
    .equals(await currentSlug(context, slug))
    .toArray()

/** An editor may be open since before the service gave the memo its slug. */
async function currentSlug({ database }: DataContext, slug: string): Promise<string> {
  const memo = isLocalSlug(slug) ? await database.memos.where('fake_slug').equals(slug).first() : undefined
  return memo?.slug ?? slug
}
