/** Videos that were watched stay on the device, whole, as long as there is room for them. */
import type { DataContext } from '../context'
import type { CachedVideo, FileId } from '../records'

/** All videos together. What the browser allows a page is for its memos first. */
const MOST_BYTES = 1024 ** 3

export const getCachedVideo = async ({ database }: DataContext, fileId: FileId): Promise<Blob | undefined> =>
  (await database.videoFileCache.get(fileId))?.blob

export async function cacheVideo(
  { database, services }: DataContext,
  fileId: FileId,
  blob: Blob,
): Promise<void> {
  const { videoFileCache } = database
  const cached_at = services.environment.clock.now()
  await database.transaction('rw', videoFileCache, async () => {
    await videoFileCache.put({ fileId, blob, complete: true, cached_at })
    await videoFileCache.bulkDelete(surplusVideos(await videoFileCache.toArray(), MOST_BYTES))
  })
}

/** Those that have to go, so that the others fit into the room. The newest stay. */
export function surplusVideos(
  videos: readonly Pick<CachedVideo, 'fileId' | 'blob' | 'cached_at'>[],
  room: number,
): FileId[] {
  const surplus: FileId[] = []
  for (const { fileId, blob } of [...videos].sort((a, b) => (b.cached_at ?? 0) - (a.cached_at ?? 0)))
    if (blob.size > room) surplus.push(fileId)
    else room -= blob.size
  return surplus
}
