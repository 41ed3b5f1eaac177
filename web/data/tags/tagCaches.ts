/** What the sidebar keeps in the database: the tree it built of all tags, and the user's own order. */
import type { DataContext } from '../context'
import { orElse } from '../orElse'
import type { TagSortEntry, TagTreeCache } from '../records'

/** Changes when a tag comes into use, or when the service changes one. */
export const getTagsVersion = (context: DataContext): Promise<string> =>
  orElse(context, 'Error getting tags version:', '0_0', async () => {
    const { tags, tagInfos } = context.database
    const latest = await tags.orderBy('latest_used_at').last()
    const updates = (await tagInfos.toArray()).map(({ updated_at }) => updated_at || '0')
    return `${latest?.latest_used_at ?? 0}_${updates.sort().at(-1) ?? '0'}`
  })

/** Keeps the tree until a tag is used more or less: the counting of memos empties the table. */
export async function cacheTagTree(context: DataContext, tree: unknown, version?: string): Promise<string> {
  const { database, services } = context
  const key = version ?? (await getTagsVersion(context))
  const createdAt = services.environment.clock.now()
  await database.transaction('rw', database.tagTree, async () => {
    await database.tagTree.clear()
    await database.tagTree.add({ version: key, treeData: tree, createdAt })
  })
  return key
}

export const getCachedTagTree = (context: DataContext): Promise<TagTreeCache | null> =>
  orElse(
    context,
    'Error getting tag tree cache:',
    null,
    async () => (await context.database.tagTree.toCollection().last()) ?? null,
  )

/** Keeps the user's order of tags, as paths or as stored rows. False when it could not be kept. */
export const cacheTagSort = (
  context: DataContext,
  order: readonly (string | TagSortEntry)[],
): Promise<boolean> =>
  orElse(context, 'Error caching tag sort:', false, async () => {
    const { database } = context
    const rows = order.map((entry, place) =>
      typeof entry === 'string' ? { id: place + 1, name: entry, order: place } : entry,
    )
    await database.transaction('rw', database.tagSort, async () => {
      await database.tagSort.clear()
      await database.tagSort.bulkAdd(rows)
    })
    return true
  })

/** The paths in the user's order. */
export const getTagSort = (context: DataContext): Promise<string[]> =>
  orElse(context, 'Error getting tag sort:', [], async () =>
    (await context.database.tagSort.orderBy('order').toArray()).map(({ name }) => name),
  )

export const deleteTagSort = (context: DataContext): Promise<boolean> =>
  orElse(context, 'Error deleting tag sort:', false, async () => {
    await context.database.tagSort.clear()
    return true
  })
