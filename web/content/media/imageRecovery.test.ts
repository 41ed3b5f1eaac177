// @vitest-environment jsdom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { createApp } from 'vue'
import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { usePageData } from '@web/data'
import { createDataLayer } from '@web/data/client'
import { createServices, usePageServices } from '@web/services'
import { createTestPage, ScriptedService, SimulatedBrowser } from '@web/services/testing'
import { createPageStore, useRootStore } from '@web/store'
import { recoverMemoPreviewImage } from './imageRecovery'

/**
 * Made anew for each test, so the request counts below start from zero.
 */
let service: ScriptedService

// The order matters: the data layer is built from the services, and the store from the storage of
// the same window. Each test also gets an empty database.
beforeEach(() => {
  service = new ScriptedService()
  service.endpoints['/api/v1/file/format'] = () => ({ code: 0, data: { url: 'fresh' } })
  const database = { indexedDB: new IDBFactory(), IDBKeyRange }
  const window = new SimulatedBrowser({ fetch: service.fetch }).openWindow({ database })
  const services = createServices(window, createTestPage())
  usePageServices(services)
  usePageData(createDataLayer(services))
  createApp({}).use(createPageStore(window.storage))
})

/** What a picture shows in turn while every address fails. */
async function addressesTried(fileId: number | string, otherAddress?: string) {
  // The picture has to be in the document, as recovery leaves one alone that isn't connected.
  const picture = document.body.appendChild(new Image())
  picture.setAttribute('src', 'expired')
  const tried: string[] = []
  // Ends when a call leaves the address as it was, which happens at the placeholder. The list is
  // empty at first, so the first pass always runs.
  while (tried.at(-1) !== picture.getAttribute('src')) {
    tried.push(picture.getAttribute('src')!)
    await recoverMemoPreviewImage(picture, fileId, otherAddress)
  }
  return tried
}

test('a picture tries one fresh address, then the other one, and says in the end that there is none', async () => {
  // A service on this machine can be asked without a network.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  onTestFinished(() => void vi.restoreAllMocks())
  expect(await addressesTried(7, 'small')).toEqual(['expired', 'fresh', 'small', '/img/img-zh-err.png'])
  // The other address equals the fresh one, which has already failed, so it isn't tried twice.
  expect(await addressesTried(7, 'fresh')).toEqual(['expired', 'fresh', '/img/img-zh-err.png'])
  // One request for each of the two pictures: only the first failure of a picture asks the
  // service.
  expect(service.requests).toHaveLength(2)
})

test('nothing is asked of the service offline, or for a file that it does not know', async () => {
  // None of these is a whole number from 1 upwards without a leading zero, so the step with the
  // service is skipped.
  for (const id of [0, '012', 'abc'])
    expect(await addressesTried(id, 'small')).toEqual(['expired', 'small', '/img/img-zh-err.png'])
  // The store's own flag decides here, unlike navigator.onLine in the test before.
  useRootStore().setIsOnLine(false)
  expect(await addressesTried(7)).toEqual(['expired', '/img/img-zh-err.png'])
  expect(service.requests).toHaveLength(0)
})

test('small pictures and covers that fail together get their fresh addresses by one request', async () => {
  const small = (id: number) => ({
    id,
    type: id === 2 ? 'video' : 'image',
    url: `${id}`,
    thumbnail_url: `small${id}`,
  })
  // This endpoint serves the shared question of freshFileOf, which only small pictures use; the
  // others ask /file/format one by one.
  service.endpoints['/api/v1/file/'] = () => ({ code: 0, data: [small(1), small(2)] })
  const pictures = [1, 2].map(() => document.body.appendChild(Object.assign(new Image(), { src: 'expired' })))
  // Both calls start in the same turn, well within the 30 ms in which ids are gathered for one
  // request.
  await Promise.all(pictures.map((picture, at) => recoverMemoPreviewImage(picture, at + 1, undefined, true)))
  expect(pictures.map((picture) => picture.getAttribute('src'))).toEqual(['small1', 'small2'])
  expect(service.requests).toHaveLength(1)
})

test('a picture that the service keeps out of lists is left to a word', async () => {
  // The status is asked of the picture's own address through the global fetch, so that is what has
  // to be replaced.
  vi.stubGlobal('fetch', async () => new Response(null, { status: 415 }))
  onTestFinished(() => void vi.unstubAllGlobals())
  const picture = document.body.appendChild(Object.assign(new Image(), { src: 'huge' }))
  // Without a file id and another address there is nothing left to try, and only then is the 415
  // looked for.
  expect(await recoverMemoPreviewImage(picture, undefined, undefined, true)).toBe(false)
  expect(picture.getAttribute('src')).toBe('huge')
})

test('a picture that went on meanwhile is left alone', async () => {
  const picture = document.body.appendChild(new Image())
  picture.setAttribute('src', 'expired')
  // Not awaited yet: the call has noted 'expired' and waits for the service while the next line
  // changes the address. It compares the two afterwards and drops its result.
  const recovering = recoverMemoPreviewImage(picture, 7)
  picture.setAttribute('src', 'next')
  await recovering
  expect(picture.getAttribute('src')).toBe('next')
})
