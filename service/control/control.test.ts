/*
 * Tries the control requests from a test's side, against a service started anew for each test with
 * one signed-in account. Faults, the request log and the clock therefore begin fresh, and no test
 * depends on another. The tests call ordinary endpoints and look at what the prepared service does
 * with them.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { ServiceCode } from '@common/service/answer'
import { startTestService, type TestService } from '../../tests/support/service'

const EMAIL = 'ana@example.com'

let service: TestService
let token: string

beforeEach(async () => {
  service = await startTestService({ folder: null, port: null })
  await service.addAccount({ email: EMAIL })
  token = (await service.signIn(EMAIL)).access_token
})
afterEach(() => service.close())

const write = (content: string) => service.call('POST', '/api/v2/memo', { content }, token)
const contents = async () => (await service.memos(EMAIL)).map(({ content }) => content)

test('a dropped request does nothing, and one whose answer is lost is done all the same', async () => {
  // Both faults match the first write. The older one is taken and used up, so the second write
  // meets `lose` and the third meets none.
  await service.fail({ path: '/memo$', method: 'POST', times: 1, action: 'drop' })
  await service.fail({ path: '/memo$', times: 1, action: 'lose' })
  await expect(write('dropped')).rejects.toThrow('Failed to fetch')
  await expect(write('lost')).rejects.toThrow('Failed to fetch')
  expect((await write('answered')).code).toBe(0)
  // The lost memo is there because `lose` runs the handler before it breaks the connection; `drop`
  // never runs it.
  expect(await contents()).toEqual(['lost', 'answered'])
})

test('a fault answers with the status or code it names, as often as it says or until all end', async () => {
  await service.fail({ path: 'user/me', times: 1, action: 'status', value: 503 })
  // Far more times than it is asked for, so that only `heal` can end it.
  await service.fail({ path: 'user/me', times: 99, action: 'code', value: -33 })
  // No token is needed: `status` and `code` answer without passing the request on.
  const ask = () => service.fetch('/api/v1/user/me')
  expect((await ask()).status).toBe(503)
  expect(await (await ask()).json()).toMatchObject({ code: -33 })
  await service.heal()
  expect((await service.call('GET', '/api/v1/user/me', {}, token)).code).toBe(0)
})

test('the log tells what was sent, without passwords and tokens', async () => {
  // Drops what `beforeEach` has caused, such as the sign-in, so that the list below holds just
  // these three calls.
  await service.forgetRequests()
  await service.call('POST', '/api/v2/user/web/login_by_email', { email: EMAIL, password: 'secret' })
  await service.call('POST', '/api/v2/auth/refresh', { refresh_token: 'secret' })
  await service.call('GET', '/api/v1/tag/updated/', { limit: 5 }, token)
  const requests = await service.requests()
  expect(requests.map(({ method, path }) => `${method} ${path}`)).toEqual([
    'POST /api/v2/user/web/login_by_email',
    'POST /api/v2/auth/refresh',
    'GET /api/v1/tag/updated/',
  ])
  expect(requests[0]?.body).toMatchObject({ email: EMAIL, password: '***' })
  // The number went out in the query, where it is text, so the log has `'5'` and not `5`.
  expect(requests[2]?.body).toMatchObject({ limit: '5' })
  // Searches the whole log, and so covers the refresh token too, which no line above looks at.
  expect(JSON.stringify(requests)).not.toContain('secret')
})

test('an answer can end early, and the clock can be moved on', async () => {
  // Seven bytes are exactly `{"code"`, the beginning of the envelope.
  await service.fail({ path: 'user/me', times: 1, action: 'cut', value: 7 })
  expect(await (await service.fetch('/api/v1/user/me')).text()).toBe('{"code"')
  // The token was given out before the jump, so an hour later by the service's clock it has
  // expired, without any waiting.
  await service.advanceClock(60 * 60 * 1000)
  expect((await service.call('GET', '/api/v1/user/me', {}, token)).code).toBe(ServiceCode.tokenExpired)
})
