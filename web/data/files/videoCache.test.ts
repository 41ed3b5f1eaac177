import { expect, test } from 'vitest'
import { openDataLayer } from '../testing/dataLayer'
import { surplusVideos } from './videoCache'

const video = (fileId: number, size: number, cached_at?: number) => ({
  fileId,
  blob: new Blob(['x'.repeat(size)]),
  cached_at,
})

test('a watched video plays from the device, and the oldest make room for the newest', async () => {
  const { DBUtil } = openDataLayer()
  await DBUtil.cacheVideo(7, new Blob(['film']))
  expect((await DBUtil.getCachedVideo(7))?.size).toBe(4)

  const videos = [video(1, 40), video(2, 40, 2000), video(3, 40, 3000)]
  expect(surplusVideos(videos, 120)).toEqual([])
  expect(surplusVideos(videos, 100)).toEqual([1])
  expect(surplusVideos([...videos, video(4, 500, 4000)], 100)).toEqual([4, 1])
})
