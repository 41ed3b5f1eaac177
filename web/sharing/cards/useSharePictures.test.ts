// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { DBUtil, type MemoFile, usePageData } from '@web/data'
import { openDataLayer } from '@web/data/testing/dataLayer'
import { usePageServices } from '@web/services'
import { useSharePictures } from './useSharePictures'

const SLOW_MS = 9500
const TIMEOUT_MS = 10_000

vi.mock('../scaledPicture', () => ({
  loadPicture: (address: string) =>
    new Promise((resolve, reject) =>
      address.includes('slow') ? setTimeout(resolve, SLOW_MS, address) : setTimeout(reject, TIMEOUT_MS),
    ),
  scaledPicture: (picture: string) => picture,
}))

test.each([
  ['waits for all that come, however many and slow they are', 'slow', 180_000, 18],
  ['gives up all at once where the connection hangs', 'hanging', 30_000, 0],
  ['gives up as soon where its addresses have expired', 'hanging?Expires=1&', 30_000, 0],
  ['gives up as soon where the service is silent too', 'hanging/silent', 30_000, 0],
])('a card of many photos %s', async (_, name, within, count) => {
  const layer = openDataLayer()
  usePageServices(layer.context.services)
  usePageData(layer)
  vi.spyOn(DBUtil, 'refreshFiles').mockImplementation((files) =>
    name.includes('silent') ? new Promise(() => {}) : Promise.resolve(files as MemoFile[]),
  )
  vi.useFakeTimers()
  const files = Array.from({ length: 18 }, (_, at) => ({
    id: at + 1,
    name: `${at}.png`,
    type: 'image',
    url: `https://a.b/${name}/${at}.png`,
    thumbnail_url: `https://a.b/${name}/small.png`,
  }))
  const { isLoading, pictures } = useSharePictures([{ files: files as unknown as MemoFile[] }])
  await vi.advanceTimersByTimeAsync(within)
  vi.useRealTimers()
  const sharp = pictures.value[0]!.filter((address) => !address.includes('small'))
  expect([isLoading.value, sharp.length]).toEqual([false, count])
})
