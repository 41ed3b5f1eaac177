import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ServerAuth, User } from '@common/service/answer'
import { startTestService, type TestService } from '../../tests/support/service'

// Hashing a password takes long by design, and longer on a busy machine.
vi.setConfig({ testTimeout: 20_000 })

let service: TestService
let now = Date.parse('2026-12-26T08:00:00Z')

beforeEach(async () => {
  const clock = { now: () => now, setTimeout: (run: () => void) => void run() }
  service = await startTestService({ folder: null, port: null, clock })
})
afterEach(() => service.close())

async function signIn(password: string, answerOf: (code: string) => string = (code) => code) {
  const { data: captcha } = await service.call<{ code_key: string; image: string }>(
    'GET',
    '/api/v1/app/captcha/',
  )
  expect(captcha.image).toMatch(/^data:image/)
  return service.call<{ auth: ServerAuth }>('POST', '/api/v2/user/web/login_by_email', {
    email: ' Ana@Example.com ',
    password,
    captcha_code_key: captcha.code_key,
    captcha_code: answerOf(await service.captcha(captcha.code_key)),
  })
}

const me = (token: string) => service.call<User>('GET', '/api/v1/user/me', { tz: '8:0' }, token)

test('signing in takes the right password and the right captcha', async () => {
  await service.addAccount({ email: 'ana@example.com', password: 'correct horse', name: 'Ana' })
  expect(await signIn('correct horse', () => 'wrong')).toMatchObject({
    code: -40,
    message: expect.stringMatching(/./),
  })
  expect(await signIn('wrong')).toMatchObject({ code: -1, message: '账号或密码不正确' })

  const answer = await signIn('correct horse', (code) => code.toLowerCase())
  expect(answer.code).toBe(0)
  const { data } = await me(answer.data.auth.access_token)
  expect(data).toMatchObject({ name: 'Ana', email: 'ana@example.com', created_at: '2026-12-26 16:00:00' })
})

test('an access token ends after half an hour, and the refresh token gives the next', async () => {
  await service.addAccount({ email: 'ana@example.com' })
  const first = await service.signIn('ana@example.com')
  now += 31 * 60_000
  expect((await me(first.access_token)).code).toBe(-11)

  const refresh = () =>
    service.call<{ auth: ServerAuth }>('POST', '/api/v2/auth/refresh', { refresh_token: first.refresh_token })
  const { auth } = (await refresh()).data
  expect(auth.refresh_token).toBe(first.refresh_token)
  expect((await me(auth.access_token)).code).toBe(0)

  await service.call('POST', '/api/v2/auth/logout', { refresh_token: first.refresh_token })
  expect((await me(auth.access_token)).code).toBe(-10)
  expect((await refresh()).code).toBe(-10)
})

test('a token of the older form is exchanged for one session, however often it is asked', async () => {
  await service.addAccount({ email: 'ana@example.com' })
  const legacy = await service.legacyToken('ana@example.com')
  const exchange = (id: string) =>
    service.call<{ auth: ServerAuth }>('POST', '/api/v2/auth/exchange', { exchange_request_id: id }, legacy)
  const [first, again, other] = [await exchange('a'), await exchange('a'), await exchange('b')]
  expect(again.data.auth.session_id).toBe(first.data.auth.session_id)
  expect(again.data.auth.refresh_token).toBe(first.data.auth.refresh_token)
  expect(other.data.auth.session_id).not.toBe(first.data.auth.session_id)
})

test('a request whose parameters were changed on the way is refused', async () => {
  const response = await service.fetch('/api/v1/app/captcha?sign=0000&timestamp=1')
  expect(await response.json()).toMatchObject({ code: -1, data: null })
})

test('settings come back with the type they were sent with', async () => {
  await service.addAccount({ email: 'ana@example.com' })
  const { access_token: token } = await service.signIn('ana@example.com')
  for (const setting of [
    { type: 1003, value: 1 },
    { type: 1014, value: '0' },
    { type: 1003, value: 0 },
  ])
    expect((await service.call('POST', '/api/v1/user_setting/', setting, token)).data).toEqual(setting)
  expect((await service.call('GET', '/api/v1/user_setting/mine', {}, token)).data).toEqual([
    { type: 1003, value: 0 },
    { type: 1014, value: '0' },
    { type: 1006, value: 1 },
  ])
})
