/** Parts of an export that is being packed. */
import type { DataContext } from './context'
import type { ZipCacheRow } from './records'

export async function saveZipCache(
  { database }: DataContext,
  id: ZipCacheRow['id'],
  file: unknown,
  path: unknown,
): Promise<void> {
  await database.zipCache.put({ id, file, path })
}

export const getZipCache = async ({ database }: DataContext): Promise<{ zipCache: ZipCacheRow[] }> => ({
  zipCache: await database.zipCache.toArray(),
})

export const deleteZipCache = ({ database }: DataContext): Promise<void> => database.zipCache.clear()
