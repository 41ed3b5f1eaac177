/** Whole clients in simulated time, against the real local service. */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { createServices, type Services } from '@web/services'
import { SimulatedBrowser, SimulatedClock, createTestPage, type TestPage } from '@web/services/testing'
import { startTestService, type TestService } from '../support/service'

const EMAIL = 'ana@example.org'
const MINUTE = 60_000

let clock: SimulatedClock
let service: TestService
let browser: SimulatedBrowser

// Service and browser run on one clock, so a delay at the service and a timer in a window pass
// together when a test moves it.
beforeEach(async () => {
  clock = new SimulatedClock()
  service = await startTestService({ folder: null, port: null, clock })
  browser = new SimulatedBrowser({ clock, fetch: service.fetch })
  await service.addAccount({ email: EMAIL, name: 'Ana' })
})
afterEach(() => service.close())

type Client = Services & { page: TestPage }

/**
 * Each client has its own page and services, but all windows belong to one browser and share what
 * it stores. `bootstrap` isn't awaited, so a test can act while it still runs.
 */
function openClient(): Client {
  const page = createTestPage()
  const services = createServices(browser.openWindow(), page)
  void services.authSession.bootstrap()
  return { ...services, page }
}

/**
 * Compares the whole path, so it needs `/api/v2` in front, which the paths given to `service.fail`
 * do without.
 */
const sent = async (path: string) => (await service.requests()).filter((request) => request.path === path)

test('two windows of one session renew its token once, and go on working', async () => {
  const [one, two] = [openClient(), openClient()]
  one.authSession.applyAuth(await service.signIn(EMAIL))
  // The second window never signed in itself. It has the token from what the first one stored.
  const firstToken = two.authSession.getAccessToken()
  // The device slept until the token was over: no timer could renew it.
  clock.jump(31 * MINUTE)
  // Leaves only the requests from here on to be counted.
  await service.forgetRequests()

  // Both requests start before the clock runs on, so both windows meet the old token at the same
  // time. One renewal has to do for the two.
  const outcomes = [one, two].map(({ ApiClient }) => ApiClient.get('/user/me'))
  for (const outcome of await clock.until(Promise.all(outcomes)))
    expect(outcome).toMatchObject({ kind: 'done', data: { name: 'Ana' } })
  expect(await sent('/api/v2/auth/refresh')).toHaveLength(1)
  expect(two.authSession.getAccessToken()).not.toBe(firstToken)
})

test('no late answer revives a session after a sign-out', async () => {
  const [one, two] = [openClient(), openClient()]
  one.authSession.applyAuth(await service.signIn(EMAIL))
  // The service renews the token all the same: it hears nothing of a sign-out without a connection.
  await service.fail({ path: '/auth/refresh', times: 1, action: 'delay', value: 3000 })
  // The catch is attached at once, so the rejection is handled even if it comes while the clock is
  // moved. The message is then compared as a plain value.
  const renewal = one.authSession.refresh().catch((error: Error) => error.message)
  // After 1000 of the 3000 ms the answer is still on its way, and the sign-out in the other window
  // comes before it.
  await clock.advance(1000)
  two.authSession.clearSession('sign-out')
  expect(await clock.until(renewal)).toBe('session changed')
  expect(one.authSession.hasSession()).toBe(false)
  expect(two.authSession.hasSession()).toBe(false)
})

test('after a failed renewal no window asks again for a while', async () => {
  const [one, two] = [openClient(), openClient()]
  one.authSession.applyAuth(await service.signIn(EMAIL))
  // More failures than the three tries below could use up, so any request that did get through
  // would fail too. The count of one shows that the other two tries were never sent.
  await service.fail({ path: '/auth/refresh', times: 9, action: 'status', value: 503 })
  for (const { authSession } of [one, two, one])
    await expect(clock.until(authSession.refresh())).rejects.toMatchObject({ kind: 'network' })
  expect(await sent('/api/v2/auth/refresh')).toHaveLength(1)
  await service.heal()
  // Lets the pause after the failure run out. The log wasn't cleared, so the next renewal makes
  // the count two.
  await clock.advance(6000)
  await clock.until(two.authSession.refresh())
  expect(await sent('/api/v2/auth/refresh')).toHaveLength(2)
})

test.each([
  ['en', 'Network error', 'Network timeout'],
  ['zh', '网络异常，请稍后再试', '网络超时'],
  ['zh-TW', '網路異常，請稍後再試', '網路逾時'],
])('no service and a slow service are told in %s', async (language, noService, slowService) => {
  const client = openClient()
  client.authSession.applyAuth(await service.signIn(EMAIL))
  client.page.updateUser({ language })
  // The two failures are used up in this order: the first request is dropped, the second is held
  // for two minutes, longer than the client waits. The notices are compared in the same order.
  await service.fail({ path: '/user/me', times: 1, action: 'drop' })
  await service.fail({ path: '/user/me', times: 1, action: 'delay', value: 2 * MINUTE })
  await clock.until(client.ApiClient.get('/user/me'))
  await clock.until(client.ApiClient.get('/user/me'))
  expect(client.page.notices.map(({ message }) => message)).toEqual([noService, slowService])
})

test('a token of the older form becomes a session', async () => {
  const access_token = await service.legacyToken(EMAIL)
  // Has to be stored before the windows open, since they look for a session as they start.
  browser.stored.set('me', JSON.stringify({ access_token }))
  const [one, two] = [openClient(), openClient()]
  await clock.until(Promise.all([one, two].map(({ authSession }) => authSession.ensureSessionReady())))
  expect(two.authSession.getRefreshToken()).not.toBe('')
  expect(await clock.until(two.ApiClient.get('/user/me'))).toMatchObject({ kind: 'done' })
})
