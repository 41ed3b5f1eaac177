// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter, type Router } from 'vue-router'
import { createServices, eventBus, usePageServices } from '@web/services'
import {
  createScriptedHost,
  createTestPage,
  SimulatedBrowser,
  testConfiguration,
} from '@web/services/testing'
import { createPageStore } from '@web/store'
import { usePageRouter } from '../router/pageRouter'
import { openAppLink, openDeepLink } from './dispatchAppLink'

// With no features, no handler of theirs can take a link first, and each one reaches the `switch`
// of `dispatchAppLink`.
vi.mock('../features', () => ({ features: [], sheetOf: () => ({}) }))

let host: ReturnType<typeof createScriptedHost>
let router: Router
let sheets: string[]

beforeEach(async () => {
  host = createScriptedHost()
  const configuration = testConfiguration({ webAddress: 'https://app.kovra.example' })
  const window = new SimulatedBrowser().openWindow({ host, configuration })
  usePageServices(createServices(window, createTestPage()))
  createApp({}).use(createPageStore(window.storage))
  // A link to a path other than these two matches no route, and `pushAppRoute` drops it.
  router = createRouter({
    history: createMemoryHistory(),
    routes: ['/', '/labs/import'].map((path) => ({ path, component: {} })),
  })
  usePageRouter(router)
  await router.push('/')
  sheets = []
  eventBus.on('open-sheet', ({ type, props: { openChainId: _, ...props } }) =>
    sheets.push(`${type} ${JSON.stringify(props)}`),
  )
})

const opened = () => host.sent.filter(({ channel }) => channel === 'openUrl').map(({ payload }) => payload)

// A month alone gives its first day: "2025-03" becomes "2025-03-01". "constructor" finds nothing,
// because the sheets of the sources are in a Map, which has no inherited keys.
test.each([
  ['/mine?source=stat&month=2025-03', 'summary {"day":"2025-03-01"}'],
  ['/mine?source=memory', 'settings {"initialTab":"ai"}'],
  ['/mine?source=constructor', undefined],
  ['kovra://notify?memo_id=M1', 'memo_detail {"memoId":"M1"}'],
  ['kovra://notify', undefined],
])('%s opens %s', (link, sheet) => {
  // True says that the text was a link, even where no sheet opens.
  expect(openAppLink(link)).toBe(true)
  expect(sheets[0]).toBe(sheet)
})

test('a link opens a page of the client, but cannot change its session or its service', async () => {
  // Of the four parameters only `from` is left, as `KEPT_FROM_LINKS` holds the others.
  openAppLink('https://other.example/labs/import?token=t&refresh_token=r&env=test&from=notice')
  openAppLink('https://other.example/labs/unknown')
  // `router.push` is not awaited by `openAppLink`, so the route changes later.
  await vi.waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/labs/import?from=notice'))
})

test('addresses open outside; what is wrapped too often, or means nothing, does not', () => {
  // Each layer encodes the whole address inside it once more. With four layers the plain address
  // is reached from depth 3 and still opens; with five, depth 4 holds another web view, and `depth
  // < MOST_WRAPPERS` ends it there.
  const wrapped = (times: number): string =>
    times ? `kovra://webview?url=${encodeURIComponent(wrapped(times - 1))}` : `https://a.example/`
  const links = [wrapped(4), wrapped(5), '/help?a=1', 'javascript:alert(1)', 'mailto:ana@example.org']
  links.forEach((link) => openAppLink(link))
  // The text alone means nothing, so the resolved address counts.
  openAppLink('help', { resolvedHref: 'https://b.example/help' })
  expect(opened()).toEqual([
    'https://a.example/',
    'https://app.kovra.example/help?a=1',
    'https://b.example/help',
  ])
})

test('other programs may only open memos and the review of the day', () => {
  for (const link of [
    'kovra://notify?memo_id=M1',
    'kovra://./mine?source=notify',
    'kovra://./mine?source=memory',
  ])
    openDeepLink(link)
  // An outside address is neither a memo nor a source of the home page, so `openDeepLink` ignores
  // what `openAppLink` would open.
  openDeepLink('https://a.example/')
  expect(sheets).toEqual(['memo_detail {"memoId":"M1"}', 'daily_review {}'])
  expect(opened()).toEqual([])
})
