/*
 * Runs the network manager against a simulated clock, browser and service, so that outages of
 * minutes pass at once. Most tests open a page, let init reach its first verdict, then change what
 * the service answers or send window signals, and advance the clock past the waits. The expected
 * times follow from those waits: one second to settle, ten seconds between checks while offline.
 * The rhythm is also tested alone, as a pure function.
 */
import { beforeEach, expect, test } from 'vitest'
import { createServices } from '../services'
import {
  ScriptedService,
  SimulatedBrowser,
  SimulatedClock,
  createScriptedHost,
  createTestPage,
  testConfiguration,
} from '../testing'
import { usePageServices } from '../pageServices'
import { FIRST_RHYTHM, canSkipCheck, rhythmAfter } from './checkRhythm'
import { NetworkChecker } from './networkChecker'

let clock: SimulatedClock
let service: ScriptedService
// Each test gets its own clock and service, since tests replace endpoints and move the time. At
// first only the favicon, which the light check asks for, has an answer.
beforeEach(() => {
  clock = new SimulatedClock()
  service = new ScriptedService({ '/favicon.ico': () => new Response(null, { status: 204 }) })
})

/**
 * Not on this machine, so an 'offline' signal counts at once, without a check.
 */
const ELSEWHERE = 'https://service.example'

/** A signed-in page that notes when it should sync. */
function openPage({
  address = 'http://x/#/mine',
  host = createScriptedHost(),
  serviceAddress = ELSEWHERE,
} = {}) {
  const configuration = testConfiguration({ serviceAddress })
  const browser = new SimulatedBrowser({ clock, fetch: service.fetch, configuration })
  const window = browser.openWindow({ pageAddress: () => address, host })
  const page = createTestPage({ id: 1 })
  const { networkManager } = createServices(window, page)
  const syncs: number[] = []
  // Registered before init, so the first verdict already leads to a sync.
  networkManager.onBackOnline(() => syncs.push(clock.now()))
  return { window, page, networkManager, syncs }
}

test('a page syncs a second after its connection came, and after each return', async () => {
  const { window, networkManager, syncs } = openPage()
  expect(networkManager.isOnline).toBe(false)
  const start = clock.now()
  await networkManager.init()
  await clock.advance(20_000)
  window.signal('offline')
  expect(networkManager.isOnline).toBe(false)
  window.signal('online')
  await clock.advance(5000)
  // The first verdict comes at 0 and syncs at 1000. The return at 20,000 waits a second before its
  // check and another before the sync, which makes 22,000.
  expect(syncs.map((time) => time - start)).toEqual([1000, 22_000])
})

test.each([
  { serviceAddress: 'http://127.0.0.1:4610', isOnline: true },
  { serviceAddress: ELSEWHERE, isOnline: false },
])(
  'without a network, a page of $serviceAddress is online: $isOnline',
  async ({ serviceAddress, isOnline }) => {
    if (!isOnline) service.endpoints['/favicon.ico'] = () => 'nothing'
    const [begun, open] = [openPage({ serviceAddress }), openPage({ serviceAddress })]
    const heard: boolean[] = []
    begun.networkManager.addListener((isOnline) => heard.push(isOnline))
    // Sent before init, when this page does not listen yet: its verdict has to come from init
    // itself. The other page gets the same signal after init.
    begun.window.signal('offline')
    await Promise.all([begun, open].map(({ networkManager }) => networkManager.init()))
    open.window.signal('offline')
    await clock.advance(5000)
    // One entry, even for false: the first verdict is told although the manager already began as
    // offline.
    expect([heard, open.networkManager.isOnline]).toEqual([[isOnline], isOnline])
  },
)

test('a connection that was gone for a moment is noticed again, however well the last checks went', async () => {
  const { window, networkManager } = openPage()
  await networkManager.init()
  networkManager.startAutoCheck()
  await clock.advance(10 * 60_000)
  // A fresh success, with an interval that has grown to minutes. The check three seconds later
  // could be left out on both counts, were the page not offline by then.
  await networkManager.checkNetworkStatus()
  window.signal('offline')
  await clock.advance(2000)
  window.signal('online')
  await clock.advance(5000)
  expect(networkManager.isOnline).toBe(true)
  networkManager.destroy()
})

test.each(['browser', 'desktop'] as const)(
  'an outage of ten seconds ends soon after, also for a %s that was long online',
  async (kind) => {
    const { networkManager } = openPage({
      host: createScriptedHost(kind, { 'get-network-status': () => true }),
    })
    await networkManager.init()
    if (kind === 'browser') networkManager.startAutoCheck()
    // An hour of successes brings the interval to its upper limit of 300 seconds, with or without
    // timed checks.
    for (let check = 0; check < 12; check++) {
      await clock.advance(5 * 60_000)
      await networkManager.checkNetworkStatus()
    }
    const answering = service.endpoints['/favicon.ico']!
    service.endpoints['/favicon.ico'] = () => 'nothing'
    // This single failure leaves the interval at 300 seconds, but being offline sets the next
    // check 10 seconds away.
    expect(await networkManager.checkNetworkStatus()).toBe(false)
    await clock.advance(10_000)
    service.endpoints['/favicon.ico'] = answering
    // The check after 10 seconds has failed, and the one after 20 succeeds. By the interval alone,
    // then 300,000 / 1.5 = 200,000, the page would still be waiting.
    await clock.advance(12_000)
    expect(networkManager.isOnline).toBe(true)
    networkManager.destroy()
  },
)

test('small windows and a connection that breaks again sync nothing', async () => {
  const small = openPage({ address: 'kovra://./index.html/#/tray' })
  const flapping = openPage()
  await Promise.all([small, flapping].map(({ networkManager }) => networkManager.init()))
  // Half of the settling second: the sync planned for 1000 finds the page offline and is dropped.
  await clock.advance(500)
  flapping.window.signal('offline')
  await clock.advance(5000)
  expect([small.syncs, flapping.syncs]).toEqual([[], []])
  expect(small.networkManager.isOnline).toBe(true)
})

test('in a window of the client the host knows best', async () => {
  const host = createScriptedHost('desktop', { 'get-network-status': () => false })
  const { networkManager } = openPage({ host })
  await networkManager.init()
  expect(networkManager.isOnline).toBe(false)
  host.push('network-status-changed', true)
  expect(networkManager.isOnline).toBe(true)
})

test('an outage that only the page has seen ends without a word of the host', async () => {
  const { networkManager } = openPage({
    host: createScriptedHost('desktop', { 'get-network-status': () => true }),
  })
  await networkManager.init()
  const answering = service.endpoints['/favicon.ico']!
  service.endpoints['/favicon.ico'] = () => 'nothing'
  expect(await networkManager.checkNetworkStatus()).toBe(false)
  service.endpoints['/favicon.ico'] = answering
  // The host still believes in its connection and pushes nothing, so the page's own timer has to
  // find the way back.
  await clock.advance(30_000)
  expect(networkManager.isOnline).toBe(true)

  const asked = service.requests.length
  await clock.advance(10 * 60_000)
  // Once online again, a desktop page stops its timed checks and leaves the watching to the host.
  expect(service.requests).toHaveLength(asked)
})

test('a check finds out whether the service can be reached, and a full one whether it answers', async () => {
  const { networkManager, page } = openPage()
  await networkManager.init()
  service.endpoints['/favicon.ico'] = () => 'nothing'
  expect(await networkManager.checkNetworkStatus()).toBe(false)
  expect(networkManager.isOnline).toBe(false)

  let isAnswering = false
  service.endpoints['/api/v1/user/me'] = () => (isAnswering ? { code: 0, data: { name: 'Ana' } } : 'nothing')
  // Only the first try is awaited. It plans the next one for 2000 milliseconds later, which the
  // clock reaches below.
  expect(await networkManager.forceFullCheck()).toBe(false)
  isAnswering = true
  await clock.advance(2000)
  // The favicon still gives nothing, so it was the retried question for the user that brought the
  // page back.
  expect(networkManager.isOnline).toBe(true)
  expect(page.user()?.name).toBe('Ana')
})

test('checks grow rare while the connection holds, and frequent when it fails', () => {
  // Reads a row of results from left to right, '+' for a success and '-' for a failure.
  const after = (results: string) =>
    [...results].reduce((now, sign) => rhythmAfter(now, sign === '+'), FIRST_RHYTHM)
  expect(after('++').interval).toBe(30_000)
  // The third success in a row is the first to count: 30,000 * 1.5 = 45,000.
  expect(after('+++').interval).toBe(45_000)
  expect(after('++++').interval).toBe(67_500)
  expect(after('+'.repeat(20)).interval).toBe(300_000)
  expect(after('--')).toMatchObject({ interval: 20_000, isStable: false })
  // 30,000 falls to 20,000, then to about 13,333, and the next step would go below the lower limit
  // of 10,000.
  expect(after('-'.repeat(20)).interval).toBe(10_000)
  expect(canSkipCheck(after('+'), 5000, 5000)).toBe(true)
  // Neither reason to skip holds: the rhythm is unstable, and the last success is more than 10
  // seconds old.
  expect(canSkipCheck(after('--'), 5000, 60_000)).toBe(false)
})

test('whoever asks in the older way hears of each turn until they leave', async () => {
  const configuration = testConfiguration({ serviceAddress: ELSEWHERE })
  const window = new SimulatedBrowser({ clock, fetch: service.fetch, configuration }).openWindow()
  const services = createServices(window, createTestPage())
  // Has to come before the checker is made, because its constructor listens to the network manager
  // of the page's services.
  usePageServices(services)
  const heard: string[] = []
  const checker = new NetworkChecker({
    online: () => heard.push('online'),
    offline: () => heard.push('offline'),
  })
  expect([await checker.checkConnection(), checker.isOnline]).toEqual([true, true])
  // Confirms what the check has already found, so no second 'online' is heard.
  await services.networkManager.init()
  window.signal('offline')
  checker.destroy()
  window.signal('online')
  await clock.advance(5000)
  // The return after destroy is not heard, yet isOnline shows it: the getter reads the manager,
  // which goes on without this listener.
  expect([heard, checker.isOnline]).toEqual([['online', 'offline'], true])
})
