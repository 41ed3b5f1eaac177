/*
 * Plays whole account flows through the endpoints of a test service: registering, signing in,
 * resetting a password, confirming a new device and ending sessions. Each test gets a fresh
 * service, so several can add the same address. Most steps are judged by the answer's `code`,
 * where 0 is success, and a token is tested by asking for its user. Waiting times pass by moving
 * the service's clock, and codes are read from the mail it has written.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ApiResponse, ServerAuth, User } from '@common/service/answer'
import type { Parameters } from '@common/service/signature'
import { startTestService, type TestService } from '../../tests/support/service'
import { maskAddress } from './newDevice'

// Hashing a password takes long by design, and longer on a busy machine.
vi.setConfig({ testTimeout: 20_000 })

let service: TestService

beforeEach(async () => {
  service = await startTestService({ folder: null, port: null })
})
afterEach(() => service.close())

type Auth = { auth: ServerAuth }

const post = <Data = Auth>(path: string, parameters: Parameters, token?: string) =>
  service.call<Data>('POST', path, parameters, token)

/** The parameters of a solved captcha. */
async function captcha() {
  // A captcha counts once, right or wrong, so each request that needs one has to fetch its own.
  const { data } = await service.call<{ code_key: string }>('GET', '/api/v1/app/captcha')
  return { captcha_code_key: data.code_key, captcha_code: await service.captcha(data.code_key) }
}

const signIn = async (email: string, password: string): Promise<ApiResponse<Auth>> =>
  post('/api/v2/user/web/login_by_email', { email, password, ...(await captcha()) })

/**
 * Answers 0 for a live token and -10 for one whose session has ended.
 */
const me = async (token: string) => service.call<User>('GET', '/api/v1/user/me', {}, token)

test('a new account needs the code from its mail, and a repeated request makes no second one', async () => {
  const email = 'new@example.com'
  const form = { registration_request_id: 'one', email, password: 'secret!', name: 'New', language: 'en-us' }
  expect((await post('/api/v2/user/register', { ...form, verify_code: '000000' })).code).toBe(-1)

  expect((await post('/api/v1/user/send_verify_code/', { email })).code).toBe(-40)
  const sent = await post('/api/v1/user/send_verify_code/', { email, language: 'en', ...(await captcha()) })
  expect(sent).toMatchObject({ code: 0, message: expect.stringContaining('outbox') })
  const complete = { ...form, verify_code: await service.mailedCode(email) }
  const first = await post('/api/v2/user/register', complete)
  // The same `registration_request_id` makes this a retry, so it answers with a token for the same
  // account instead of a refusal.
  const again = await post('/api/v2/user/register', complete)
  const users = [await me(first.data.auth.access_token), await me(again.data.auth.access_token)]
  expect(users[0]!.data).toMatchObject({ name: 'New', email })
  expect(users[1]!.data.id).toBe(users[0]!.data.id)

  // Only the request id differs from the accepted form, which turns the retry into a second
  // registration of a taken address.
  const other = await post('/api/v2/user/register', { ...complete, registration_request_id: 'two' })
  expect(other).toMatchObject({ code: -1, message: 'This account exists already. Please log in.' })
  expect((await signIn(email, 'secret!')).code).toBe(0)
})

test('a reset password ends all sessions, and its code is worthless after five wrong tries', async () => {
  const email = 'ana@example.com'
  await service.addAccount({ email, password: 'forgotten' })
  const old = await service.signIn(email)
  const reset = (verify_code: string) =>
    post('/api/v1/password/reset', { email, verify_code, password: 'brand new' })
  const sendCode = async () => post('/api/v1/password/send_verify_code1234', { email, ...(await captcha()) })

  await sendCode()
  const code = await service.mailedCode(email)
  // Has to differ from the mailed code: if that is 111111 this becomes 222222, otherwise it is
  // 111111.
  const wrong = code === '111111' ? '222222' : '111111'
  for (let tries = 0; tries < 5; tries++) expect((await reset(wrong)).code).toBe(-1)
  // The right code comes sixth, after five failures have used it up.
  expect((await reset(code)).code).toBe(-1)

  expect((await sendCode()).code).toBe(-1)
  // Another code is refused until time has passed; ten minutes, 10 * 60,000 = 600,000 ms, are
  // enough.
  await service.advanceClock(10 * 60_000)
  await sendCode()
  expect((await reset(await service.mailedCode(email))).code).toBe(0)
  expect((await me(old.access_token)).code).toBe(-10)
  expect((await signIn(email, 'forgotten')).code).toBe(-1)
  expect((await signIn(email, 'brand new')).code).toBe(0)
})

test('an account that wishes it lets a new device in with a code only', async () => {
  const email = 'ana@example.com'
  await service.addAccount({ email, password: 'password', verifies_new_devices: true })
  // The password is right, yet the answer holds a challenge in place of `auth`, hence the cast
  // past the helper's type.
  const challenge = (await signIn(email, 'password')) as unknown as ApiResponse<{ challenge_id: string }>
  expect(challenge).toMatchObject({ code: -41, data: { masked_destination: 'a***@example.com' } })
  const { challenge_id } = challenge.data

  expect((await post('/api/v2/auth/login_verify/send', { challenge_id })).data).toEqual({ retry_after: 60 })
  const confirm = async (verify_code: string) =>
    post('/api/v2/auth/login_verify/confirm', { challenge_id, verify_code })
  expect((await confirm('wrong')).code).toBe(-1)

  // Asking again brings neither another code at once, nor new tries with the next one.
  const first = await service.mailedCode(email)
  await post('/api/v2/auth/login_verify/send', { challenge_id })
  expect(await service.mailedCode(email)).toBe(first)
  await service.advanceClock(60_000)
  await post('/api/v2/auth/login_verify/send', { challenge_id })
  expect(await service.mailedCode(email)).not.toBe(first)
  // One wrong try was made with the first code, so these three make four, and the right code is
  // the fifth try. The blanks around it must not matter.
  for (let tries = 0; tries < 3; tries++) expect((await confirm('wrong')).code).toBe(-1)
  const { data } = await confirm(` ${await service.mailedCode(email)} `)
  expect((await me(data.auth.access_token)).code).toBe(0)
  expect((await confirm('again')).code).toBe(-42)
  // The same password now passes without a challenge, since the device has been confirmed.
  expect((await signIn(email, 'password')).code).toBe(0)
})

// An e-mail address keeps its first letter and its domain; of eleven digits the first three and
// the last four stay.
test.each([
  ['ana@example.com', 'a***@example.com'],
  ['13812345678', '138****5678'],
])('%s is shown as %s', (address, masked) => {
  expect(maskAddress(address)).toBe(masked)
})

test('devices are listed, and signed out one by one or all but this', async () => {
  await service.addAccount({ email: 'ana@example.com' })
  const sessions = []
  for (let count = 0; count < 4; count++) sessions.push(await service.signIn('ana@example.com'))
  const [own, lost, ...others] = sessions.map(({ access_token }) => access_token)
  const list = () =>
    service.call<{ devices: { token_id: string; is_current: boolean }[] }>(
      'GET',
      '/api/v2/login_device',
      {},
      own,
    )
  // Newest first: `own` signed in before the other three and so comes last.
  expect((await list()).data.devices.map(({ is_current }) => is_current)).toEqual([false, false, false, true])

  await post('/api/v2/login_device/revoke', { token_id: sessions[1]!.token_id }, own)
  expect((await me(lost!)).code).toBe(-10)
  await post('/api/v2/login_device/revoke_others', {}, own)
  for (const token of others) expect((await me(token)).code).toBe(-10)
  expect((await list()).data.devices).toHaveLength(1)
})
