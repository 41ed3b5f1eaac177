/** Parts of an export that is being packed. */
import type { DataContext } from './context'
import type { ZipCacheRow } from './records'

/** Answers the row as it is stored: a Blob in it then lies on the disk. */
export async function saveZipCache(
  { database }: DataContext,
  id: ZipCacheRow['id'],
  file: unknown,
  path: unknown,
): Promise<ZipCacheRow | undefined> {
  await database.zipCache.put({ id, file, path })
  return database.zipCache.get(id)
}

export const getZipCache = async ({ database }: DataContext): Promise<{ zipCache: ZipCacheRow[] }> => ({
  zipCache: await database.zipCache.toArray(),
})

export const deleteZipCache = ({ database }: DataContext): Promise<void> => database.zipCache.clear()
