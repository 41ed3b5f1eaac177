// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import type { User } from '@common/service/answer'
import { createServices, usePageServices } from '@web/services'
import { createTestPage, ScriptedService, SimulatedBrowser, testAuth } from '@web/services/testing'
import { createPageStore, useRootStore } from '../index'
import { useBizConfigStore } from './bizConfig'

const item = (config_key: string, more = {}) => ({ config_key, config: { of: config_key }, ...more })

/**
 * The service's handler reads this at each request, so a test changes the next answer by assigning
 * it.
 */
let items: object[] | 'nothing'
let service: ScriptedService
let browser: SimulatedBrowser

/**
 * Each call builds new services and a new store on another window of the same browser, so only
 * what was stored is carried over, as after a restart. The store is installed in an app first,
 * which makes it the active one for the use functions below.
 */
function openPage(isSignedIn = true) {
  const window = browser.openWindow()
  const services = createServices(window, createTestPage())
  usePageServices(services)
  createApp({}).use(createPageStore(window.storage))
  if (isSignedIn) {
    services.authSession.applyAuth(testAuth())
    useRootStore().setMe({ id: 1 } as User)
  }
  return useBizConfigStore()
}

beforeEach(() => {
  // Only the clock is held still. Promises and timers run as usual, so the tests can simply await.
  vi.useFakeTimers({ toFake: ['Date'] })
  items = []
  service = new ScriptedService({
    '/api/v1/biz/config': () => (items === 'nothing' ? 'nothing' : { code: 0, data: items }),
  })
  browser = new SimulatedBrowser({ fetch: service.fetch })
})

test('missing and refused items are named, until the service has them', async () => {
  const store = openPage()
  items = [item('a'), item('b', { error: 'unknown' })]
  // The empty key is dropped before the request, so it appears in neither list.
  expect(await store.loadBizConfig({ configKeys: ['a', '', 'b', 'c'] })).toMatchObject({
    successKeys: ['a'],
    failedKeys: ['b', 'c'],
    failedByKey: { b: { reason: 'invalid_item', message: 'unknown' }, c: { reason: 'missing_item' } },
  })
  expect(store.ab_config_status).toBe('degraded')
  items = [item('b')]
  await store.loadBizConfig({ configKeys: ['b'] })
  // Only b was asked for. The item a stays from the first load, and the status counts the failures
  // of this request alone, so c's older failure doesn't degrade it.
  expect([store.ab_config_status, Object.keys(store.ab_config_by_key)]).toEqual(['ready', ['a', 'b']])
  expect(Object.keys(store.ab_config_failed_by_key)).toEqual(['c'])
})

test('the last answer counts for ten minutes, also after a restart', async () => {
  items = [item('a')]
  await openPage().loadBizConfig({ configKeys: ['a'] })
  items = 'nothing'
  // An age of exactly 600,000 ms still counts; the one millisecond added further down is too much.
  vi.setSystemTime(Date.now() + 600_000)
  const store = openPage()
  const { failedKeys, byKey } = await store.loadBizConfig({ configKeys: ['a'] })
  expect([failedKeys, byKey.a?.config, store.ab_config_status]).toEqual([['a'], { of: 'a' }, 'degraded'])
  vi.setSystemTime(Date.now() + 1)
  const later = openPage()
  await later.loadBizConfig({ configKeys: ['a'] })
  expect([later.ab_config_status, later.ab_config_by_key]).toEqual(['failed', {}])
})

test('all who ask at once share one request; without a session there is none', async () => {
  items = [item('a')]
  const store = openPage()
  const answers = await Promise.all(['a', 'b'].map((key) => store.loadBizConfig({ configKeys: [key] })))
  expect(answers[1]).toBe(answers[0])
  // The second wish is recorded, though it shares the request that was sent for a.
  expect(store.ab_config_last_request.configKeys).toEqual(['b'])
  expect(service.requestsTo('/api/v1/biz/config')).toHaveLength(1)

  // A new browser has no session stored, while the service goes on counting, so one request still
  // means that none was added.
  browser = new SimulatedBrowser({ fetch: service.fetch })
  await openPage(false).loadBizConfig({ configKeys: ['a'] })
  expect(service.requestsTo('/api/v1/biz/config')).toHaveLength(1)
})
