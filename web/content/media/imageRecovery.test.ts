// @vitest-environment jsdom
import { beforeEach, expect, test } from 'vitest'
import { createApp } from 'vue'
import { createServices, usePageServices } from '@web/services'
import { createTestPage, ScriptedService, SimulatedBrowser } from '@web/services/testing'
import { createPageStore, useRootStore } from '@web/store'
import { recoverMemoPreviewImage } from './imageRecovery'

let service: ScriptedService

beforeEach(() => {
  service = new ScriptedService()
  service.endpoints['/api/v1/file/format'] = () => ({ code: 0, data: { url: 'fresh' } })
  const window = new SimulatedBrowser({ fetch: service.fetch }).openWindow()
  usePageServices(createServices(window, createTestPage()))
  createApp({}).use(createPageStore(window.storage))
})

/** What a picture shows in turn while every address fails. */
async function addressesTried(fileId: number | string, otherAddress?: string) {
  const picture = document.body.appendChild(new Image())
  picture.setAttribute('src', 'expired')
  const tried: string[] = []
  while (tried.at(-1) !== picture.getAttribute('src')) {
    tried.push(picture.getAttribute('src')!)
    await recoverMemoPreviewImage(picture, fileId, otherAddress)
  }
  return tried
}

test('a picture tries one fresh address, then the other one, and says in the end that there is none', async () => {
  expect(await addressesTried(7, 'small')).toEqual(['expired', 'fresh', 'small', '/img/img-zh-err.png'])
  expect(await addressesTried(7, 'fresh')).toEqual(['expired', 'fresh', '/img/img-zh-err.png'])
  expect(service.requests).toHaveLength(2)
})

test('nothing is asked of the service offline, or for a file that it does not know', async () => {
  for (const id of [0, '012', 'abc'])
    expect(await addressesTried(id, 'small')).toEqual(['expired', 'small', '/img/img-zh-err.png'])
  useRootStore().setIsOnLine(false)
  expect(await addressesTried(7)).toEqual(['expired', '/img/img-zh-err.png'])
  expect(service.requests).toHaveLength(0)
})

test('a picture that went on meanwhile is left alone', async () => {
  const picture = document.body.appendChild(new Image())
  picture.setAttribute('src', 'expired')
  const recovering = recoverMemoPreviewImage(picture, 7)
  picture.setAttribute('src', 'next')
  await recovering
  expect(picture.getAttribute('src')).toBe('next')
})
