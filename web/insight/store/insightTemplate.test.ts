// @vitest-environment jsdom
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { createServices, usePageServices } from '@web/services'
import { createTestPage, ScriptedService, SimulatedBrowser, testAuth } from '@web/services/testing'
import { findTemplateTitle } from '../report/titles'
import { useInsightTemplateStore } from './insightTemplate'

const TEMPLATES = '/api/v1/memo/insight/templates'
const template = (id: number, title: string) => ({ id, title })
/**
 * Template 3 is in this answer alone, so finding its title shows that the lists by category are
 * searched too.
 */
const ofCategories = [{ templates: [template(3, 'Dreams')] }]

let service: ScriptedService
beforeEach(() => {
  // Only `Date` is faked: the clock stands still until a test moves it, while promises and timers
  // run as usual.
  vi.useFakeTimers({ toFake: ['Date'] })
  service = new ScriptedService({
    [TEMPLATES]: () => ({ code: 0, data: [template(1, 'Work'), template(2, 'Travel')] }),
    [`${TEMPLATES}/with_category`]: () => ({ code: 0, data: ofCategories }),
  })
  const services = createServices(
    new SimulatedBrowser({ fetch: service.fetch }).openWindow(),
    createTestPage(),
  )
  services.authSession.applyAuth(testAuth())
  usePageServices(services)
  setActivePinia(createPinia())
})

test('the first of a list is chosen, and past insights find their perspective in every list', async () => {
  const store = useInsightTemplateStore()
  await store.fetchTemplateList()
  await store.fetchUserTemplateListWithCategory()
  expect(store.currentTemplate).toEqual(template(1, 'Work'))
  // The id may come as a string: '2' finds template 2. No list has 4, which gives an empty title.
  expect(['2', 3, 4].map(findTemplateTitle)).toEqual(['Travel', 'Dreams', ''])
})

test('categories are read once an hour, or when that is forced', async () => {
  const store = useInsightTemplateStore()
  const read = async (force = false) => {
    await store.fetchUserTemplateListWithCategory({ force })
    return service.requestsTo(`${TEMPLATES}/with_category`).length
  }
  // The elements are awaited in turn, so these are running totals: the second call is answered
  // from the store, the forced one asks again.
  expect([await read(), await read(), await read(true)]).toEqual([1, 1, 2])
  // Counted from the forced reading, which renewed the time. At exactly one hour the list already
  // counts as old.
  vi.setSystemTime(Date.now() + 3_600_000)
  expect(await read()).toBe(3)
})
