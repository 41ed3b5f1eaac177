/** The user's own order of tags, as this device keeps it. */
import type { DataContext } from '../context'
import { orElse } from '../orElse'
import type { TagSortEntry } from '../records'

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
