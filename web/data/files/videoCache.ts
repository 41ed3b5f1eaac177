/** Videos that were watched once stay on the device, whole. */
import type { DataContext } from '../context'
import type { FileId } from '../records'

export const getCachedVideo = async ({ database }: DataContext, fileId: FileId): Promise<Blob | undefined> =>
  (await database.videoFileCache.get(fileId))?.blob

export async function cacheVideo({ database }: DataContext, fileId: FileId, blob: Blob): Promise<void> {
  await database.videoFileCache.put({ fileId, blob, complete: true })
}
