/*
 * Plays whole session flows with windows that share one storage, a scripted service and simulated
 * time. Clock, service and browser are built anew before each test, and openClient adds a window
 * with its own services. The tests then apply tokens, swap entries of service.endpoints, move the
 * clock and look at tokens, request counts and what the page was told. A promise that depends on
 * time goes through clock.until, since simulated time has to move before it can settle.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { createServices, type Services } from '../services'
import {
  ScriptedService,
  SimulatedBrowser,
  SimulatedClock,
  createTestPage,
  testAuth,
  type ScriptedAnswer,
  type SimulatedWindow,
  type TestPage,
} from '../testing'
import { wait } from '../timers'

const REFRESH = '/api/v2/auth/refresh'
const MINUTE = 60_000

interface OpenClient extends Services {
  page: TestPage
  window: SimulatedWindow
}

let clock: SimulatedClock
let service: ScriptedService
let browser: SimulatedBrowser
let clients: OpenClient[]

/**
 * Bootstraps the session alone and does not call start(), so no connection check or event tracker
 * adds requests of its own.
 */
function openClient(changes: Parameters<SimulatedBrowser['openWindow']>[0] = {}): OpenClient {
  const window = browser.openWindow(changes)
  const page = createTestPage()
  const client = { ...createServices(window, page), page, window }
  void client.authSession.bootstrap()
  clients.push(client)
  return client
}

/** Answers with the next token, after a while. */
function renewing(delay = 300, answer?: () => ScriptedAnswer) {
  // testAuth hands out access 1, so the first renewal gives access 2. Each call of renewing has
  // its own count and begins there again.
  let count = 1
  return async () => {
    await wait(clock, delay)
    return answer?.() ?? { code: 0, data: { auth: testAuth({ access_token: `access ${++count}` }) } }
  }
}

beforeEach(() => {
  clock = new SimulatedClock()
  // The user endpoint rejects access 1 and takes other tokens, so a request with the first token
  // needs a renewal to succeed.
  service = new ScriptedService({
    [REFRESH]: renewing(),
    '/api/v1/user/me': ({ headers }) =>
      headers.authorization === 'Bearer access 1' ? { code: -11 } : { code: 0, data: { id: 1 } },
  })
  browser = new SimulatedBrowser({ clock, fetch: service.fetch })
  clients = []
})

describe.each([
  ['with the platform’s locks', {}],
  ['with a lock in the storage', { locks: null }],
])('%s', (_name, environment) => {
  test('two windows renew an expiring token once, and both use the new one', async () => {
    const [one, two] = [openClient(environment), openClient(environment)]
    // 20 seconds are below the 30 that a token must have left, so both windows ask for a renewal.
    // The second to get the lock finds access 2 stored and sends nothing.
    one.authSession.applyAuth(testAuth({ expires_in: 20 }))
    const tokens = [one, two].map(({ authSession }) => authSession.ensureFreshAccessToken())
    expect(await clock.until(Promise.all(tokens))).toEqual(['access 2', 'access 2'])
    expect(service.requestsTo(REFRESH)).toHaveLength(1)
  })

  test('after a failed renewal every window waits before the next', async () => {
    const [one, two] = [openClient(environment), openClient(environment)]
    one.authSession.applyAuth(testAuth({ expires_in: 20 }))
    service.endpoints[REFRESH] = renewing(
      300,
      () => new Response('', { status: 429, headers: { 'retry-after': '30' } }),
    )
    // The retry-after of 30 seconds becomes a wait of 30,000 to 30,499 ms. One window sets it; the
    // other meets it inside the lock and fails without a request. Advancing by 31,000 ms below is
    // past the longest case.
    const attempts = [one, two].map(({ authSession }) => authSession.refresh())
    const results = await clock.until(Promise.allSettled(attempts))
    expect(results.map((result) => result.status === 'rejected' && result.reason.kind)).toEqual([
      'network',
      'network',
    ])
    await expect(clock.until(two.authSession.refresh())).rejects.toMatchObject({ kind: 'network' })
    expect(service.requestsTo(REFRESH)).toHaveLength(1)

    service.endpoints[REFRESH] = renewing()
    await clock.advance(31_000)
    expect(await clock.until(two.authSession.refresh())).toBe('access 2')
  })
})

test('a sign-out in one window voids the renewal that another one awaits', async () => {
  const [one, two] = [openClient(), openClient()]
  one.authSession.applyAuth(testAuth())
  const renewal = one.authSession.refresh()
  // The renewal can reject before the expectation below awaits it; this keeps that from being
  // reported as unhandled.
  renewal.catch(() => {})
  // The answer takes 300 ms, so the request is still under way when the other window signs out.
  await clock.advance(100)
  two.authSession.clearSession('sign-out')
  await expect(clock.until(renewal)).rejects.toMatchObject({ kind: 'invalid' })
  for (const { authSession } of [one, two]) expect(authSession.hasSession()).toBe(false)
  expect(one.page.endedBecause).toEqual([])
})

test('a rejected token is renewed and the request sent once more, signed anew', async () => {
  const client = openClient()
  client.authSession.applyAuth(testAuth())
  const outcome = await clock.until(client.ApiClient.get('/user/me'))
  expect(outcome).toMatchObject({ kind: 'done', data: { id: 1 } })
  expect(service.requestsTo('/api/v1/user/me')).toHaveLength(2)
  expect(client.page.notices).toEqual([])
})

test('only the service ends a session, not a connection that breaks', async () => {
  const client = openClient()
  client.authSession.applyAuth(testAuth())
  service.endpoints[REFRESH] = () => 'nothing'
  const failed = await clock.until(client.ApiClient.get('/user/me'))
  expect(failed).toMatchObject({ kind: 'failed', reason: 'no-answer', message: 'Network error' })
  expect(client.authSession.hasSession()).toBe(true)

  // The failed renewal holds back the next one for 5000 to 5499 ms. Without this step the second
  // request would meet that wait and never reach the new answer.
  await clock.advance(10_000)
  service.endpoints[REFRESH] = () => ({ code: -10 })
  const refused = await clock.until(client.ApiClient.get('/user/me'))
  expect(refused).toMatchObject({ kind: 'refused', code: -11 })
  expect(client.page.endedBecause).toEqual(['refresh-10'])
  expect(client.authSession.hasSession()).toBe(false)
})

test('a slow renewal holds a request up for two seconds at most', async () => {
  const client = openClient()
  client.authSession.applyAuth(testAuth({ expires_in: 20 }))
  service.endpoints[REFRESH] = renewing(10_000)
  const began = clock.now()
  // The wait ends after 2000 ms and the old token is used, which still has 18 of its 20 seconds.
  expect(await clock.until(client.authSession.ensureFreshAccessToken())).toBe('access 1')
  expect(clock.now() - began).toBe(2000)
})

test('an open page renews its token before it ends', async () => {
  const client = openClient()
  client.authSession.applyAuth(testAuth({ expires_in: 600 }))
  // After seven minutes 180 seconds are left, more than the 120 at which the page renews. The look
  // at eight minutes finds 120 and renews.
  await clock.advance(7 * MINUTE)
  expect(service.requestsTo(REFRESH)).toHaveLength(0)
  await clock.advance(2 * MINUTE)
  expect(client.authSession.getAccessToken()).toBe('access 2')
})

test('a device whose clock is hours ahead does not renew before every request', async () => {
  const client = openClient({ clock: clock.shiftedBy(5 * 60 * MINUTE) })
  // By the device's clock this token ended four and a half hours before it was stored. Such a
  // token doesn't count as expiring.
  client.authSession.applyAuth(testAuth({ access_expires_at: clock.now() / 1000 + 1800 }))
  expect(await clock.until(client.authSession.ensureFreshAccessToken())).toBe('access 1')
  expect(service.requestsTo(REFRESH)).toHaveLength(0)
})

test('a late answer changes neither the newer token nor the refresh token', () => {
  const { authSession } = openClient()
  authSession.applyAuth(testAuth({ access_token: 'new', expires_in: 1800 }))
  // 900 seconds end sooner than the stored 1800, so the answer is stale. The one with 3600 is
  // accepted below, yet the known refresh token stays because replaceRefreshToken is not set.
  expect(authSession.applyAuth(testAuth({ access_token: 'old', expires_in: 900 }))).toBe('stale')
  expect(authSession.getAccessToken()).toBe('new')
  const later = testAuth({ access_token: 'newer', refresh_token: 'refresh 2', expires_in: 3600 })
  expect(authSession.applyAuth(later)).toBe('accepted')
  expect(authSession.getRefreshToken()).toBe('refresh 1')
})

test('the tokens of one environment are not used in another', () => {
  const { authSession, page } = openClient()
  authSession.applyAuth(testAuth())
  page.setApiEnvironment('test')
  expect(authSession.readAuth()).toBeNull()
  expect(authSession.getAccessToken()).toBe('')
})

test('a token of the older form is traded for a session once, however many windows and lost answers', async () => {
  const exchanged: unknown[] = []
  service.endpoints['/api/v2/auth/exchange'] = ({ headers, parameters }) => {
    exchanged.push(parameters.exchange_request_id)
    expect(headers.authorization).toBe('Bearer 7|old')
    return exchanged.length === 1 ? 'nothing' : { code: 0, data: { auth: testAuth() } }
  }
  // The older token must be stored before the windows open, because bootstrap begins the exchange
  // at once. The calls of ensureSessionReady below join what is already under way.
  browser.stored.set('me', JSON.stringify({ id: 7, access_token: '7|old' }))
  const [one, two] = [openClient(), openClient()]
  await clock.until(Promise.all([one, two].map(({ authSession }) => authSession.ensureSessionReady())))
  expect(exchanged).toHaveLength(2)
  expect(exchanged[1]).toBe(exchanged[0])
  expect(two.authSession.getRefreshToken()).toBe('refresh 1')
})
