/*
 * Runs the assembled API client against a scripted service, with a signed-in test page. The first
 * group compares the outcome a caller receives with the notices the user sees; the others look at
 * the requests that arrived, for where the token went and how parameters travelled. The service,
 * page and client are built anew before each test, so recorded requests and notices start empty.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { signParameters, type Parameters } from '@common/service/signature'
import { createServices, type Services } from '../services'
import {
  ScriptedService,
  SimulatedBrowser,
  SimulatedClock,
  createTestPage,
  testAuth,
  testConfiguration,
  type ScriptedAnswer,
  type TestPage,
} from '../testing'

const PATH = '/api/v1/thing'
const OTHER = 'https://elsewhere.example'

let clock: SimulatedClock
let service: ScriptedService
let page: TestPage
let client: Services

beforeEach(() => {
  clock = new SimulatedClock()
  service = new ScriptedService()
  page = createTestPage({ language: 'zh' })
  const configuration = testConfiguration({ serviceAddress: 'https://service.example' })
  client = createServices(
    new SimulatedBrowser({ clock, fetch: service.fetch, configuration }).openWindow(),
    page,
  )
  // Gives the session the token "access 1", which later tests look for in headers and alerts.
  client.authSession.applyAuth(testAuth())
})

const html = (status: number) =>
  new Response('<p>Sign in to this network</p>', { status, headers: { 'content-type': 'text/html' } })

describe('what the user is told', () => {
  // Each row gives an answer, the part of the outcome that matters, and the exact notices
  // expected. An empty list means that the caller learns of the refusal while the user is told
  // nothing.
  test.each<[what: string, answer: ScriptedAnswer, outcome: object, told: string[]]>([
    ['a refusal', { code: -1, message: 'Too long' }, { kind: 'refused', code: -1 }, ['Too long']],
    ['a conflict', { code: -20, message: 'Newer' }, { kind: 'refused', code: -20 }, []],
    ['a memo that is gone', { code: -1, message: '没有找到 memo ' }, { kind: 'refused' }, []],
    ['AI switched off', { code: -33, message: 'Off' }, { kind: 'refused' }, ['AI is switched off']],
    ['no answer', 'nothing', { kind: 'failed', reason: 'no-answer' }, ['网络异常，请稍后再试']],
    ['an error status', html(500), { kind: 'failed', status: 500 }, ['请求失败，请稍后再试']],
    ['another’s page', html(200), { kind: 'failed', reason: 'not-the-service' }, ['请求失败，请稍后再试']],
    ['another’s JSON', Response.json({}), { kind: 'failed' }, ['请求失败，请稍后再试']],
  ])('%s', async (_what, answer, outcome, told) => {
    // A response body can be read only once, and this endpoint is asked twice, so each request
    // gets a copy.
    service.endpoints[PATH] = () => (answer instanceof Response ? answer.clone() : answer)
    expect(await client.ApiClient.post('/thing')).toMatchObject(outcome)
    expect(page.notices.map(({ message }) => message)).toEqual(told)
    // The same request again, but silent: the outcome must be the same and the number of notices
    // must not grow.
    expect(await client.ApiClient.post('/thing', {}, { silent: true })).toMatchObject(outcome)
    expect(page.notices).toHaveLength(told.length)
  })

  test('nothing, when the caller gave up', async () => {
    const abort = new AbortController()
    // This answer never comes, so nothing but the abort can end the request.
    service.endpoints[PATH] = () => new Promise(() => {})
    const request = client.ApiClient.get('/thing', {}, { signal: abort.signal })
    // Lets the request get under way before it is given up.
    await clock.advance(100)
    abort.abort()
    expect(await request).toMatchObject({ kind: 'failed', reason: 'aborted' })
    expect(page.notices).toEqual([])
  })

  test('everything but the token, when the network report is on', async () => {
    page.preferences.networkDebug = true
    service.endpoints[PATH] = () => html(502)
    const outcome = await client.ApiClient.get('/thing')
    const [alert] = page.alerts
    expect(alert?.html).toContain('http code: 502')
    // The body of the answer is escaped, so markup from a foreign page shows as text in the alert.
    expect(alert?.html).toContain('&lt;p&gt;Sign in')
    expect(alert?.html).not.toContain('access 1')
    expect(outcome.message).toContain('http code: 502')
  })
})

test('the token goes to the service’s own origin and nowhere else', async () => {
  const { ApiClient } = client
  const own = ['/thing', 'https://service.example/api/v2/thing']
  // Another host, a host that merely begins like the service's, and the right host under another
  // scheme. The last two would pass a careless comparison of text.
  const others = [`${OTHER}/thing`, 'https://service.example.evil.test/api/v1/x', 'http://service.example/x']
  for (const address of [...own, ...others]) await ApiClient.get(address, {}, { silent: true })
  // Closed before it could connect, this stream adds no request to the count below.
  ApiClient.createInsightTaskEventSource(`${OTHER}/stream`).close()
  const stream = ApiClient.createInsightTaskEventSource(`${OTHER}/stream`)
  await clock.advance(10)
  stream.close()
  await ApiClient.callOtherDomain('GET', `${OTHER}/log`)
  const authorizations = service.requests.map(({ headers }) => headers.authorization)
  // Exactly two requests carry the token, and the next check shows that they are the first two,
  // those to the service's own addresses.
  expect(authorizations.filter(Boolean)).toEqual(['Bearer access 1', 'Bearer access 1'])
  expect(authorizations.slice(0, 2)).toEqual(['Bearer access 1', 'Bearer access 1'])
  // Five plain requests, the stream that stayed open and the call to the other domain make seven.
  expect(authorizations).toHaveLength(7)
})

test('parameters travel signed, where the method and the options want them', async () => {
  const { ApiClient } = client
  // Signs everything except the signature again and compares, so a parameter added after signing
  // would fail here.
  const isSigned = ({ sign, ...parameters }: Record<string, unknown>) =>
    sign === signParameters(parameters as Parameters, testConfiguration().signingSecret)
  const lastRequest = () => service.requests.at(-1)!

  // The slugs arrive as a list in their given order, although the method is DELETE.
  await ApiClient.callMemoBatchDelete(['b', 'a'], { silent: true })
  expect(lastRequest()).toMatchObject({ method: 'DELETE', path: '/api/v2/memo/batch-delete' })
  expect(lastRequest().parameters).toMatchObject({ memo_slugs: ['b', 'a'], platform: 'web' })
  expect(isSigned(lastRequest().parameters)).toBe(true)

  // A parameter of the caller's that is named "secret" is dropped before sending.
  await ApiClient.get('/user/me', { secret: 'mine' }, { silent: true })
  expect(lastRequest().parameters).not.toHaveProperty('secret')

  // The raw body arrives unchanged, so the parameters have to move into the address.
  await ApiClient.post('/raw', { request_hash: 'x' }, { silent: true, rawBody: '{"a":1}' })
  expect(new URL(lastRequest().address).searchParams.get('request_hash')).toBe('x')
  expect(lastRequest().parameters.a).toBe(1)
})
