/*
 * Tries the account changes of a signed-in user against a service that is started anew for each
 * test. The requests carry the token of one account, and the answers are judged by message or
 * code: 0 for success, -1 for a refusal, -10 for a token whose session is gone. Reading the user
 * again shows whether a change was really stored.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { User } from '@common/service/answer'
import type { Parameters } from '@common/service/signature'
import { startTestService, type TestService } from '../../tests/support/service'

const EMAIL = 'ana@example.com'

// Hashing a password takes long by design, and longer on a busy machine.
vi.setConfig({ testTimeout: 20_000 })

let service: TestService
let token: string

beforeEach(async () => {
  service = await startTestService({ folder: null, port: null })
  await service.addAccount({ email: EMAIL, password: 'old one', language: 'en' })
  token = (await service.signIn(EMAIL)).access_token
})
afterEach(() => service.close())

const post = (path: string, parameters: Parameters) =>
  service.call('POST', `/api/v1${path}`, parameters, token)
const me = (accessToken = token) => service.call<User>('GET', '/api/v1/user/me', {}, accessToken)

test('a changed password needs the old one, and signs the other devices out', async () => {
  // A second session of the same account, opened before the change so that there is one to end.
  const other = (await service.signIn(EMAIL)).access_token
  const change = (oldPassword: string, newPassword: string, newPassword2 = newPassword) =>
    post('/user/update_password', { oldPassword, newPassword, newPassword2 })
  expect((await change('wrong', 'new one')).message).toBe('Wrong password')
  expect((await change('old one', 'new one', 'other')).message).toBe('The passwords do not match')
  // 'short' has 5 characters, one fewer than `isLongEnough` asks for.
  expect((await change('old one', 'short')).message).toContain('6 characters')
  expect((await change('old one', 'new one')).code).toBe(0)
  // `changePassword` keeps the session that asked, so its token still works while the other one is
  // gone.
  expect((await me()).code).toBe(0)
  expect((await me(other)).code).toBe(-10)
  expect((await post('/user/check_password/', { password: 'new one' })).code).toBe(0)
})

test('another address takes effect with the code that was sent there', async () => {
  const new_email = 'ana@new.example'
  expect((await post('/user_email/send_verify_code_to_new_email', { email: new_email })).code).toBe(0)
  const new_verify_code = await service.mailedCode(new_email)
  const change = (password: string, code: string) =>
    post('/user_email/update_email/', { password, new_email, new_verify_code: code })
  // The password is checked first, so this attempt costs the code no try. The next one does and
  // leaves 4 of 5, so the right code still counts after it.
  expect((await change('wrong', new_verify_code)).code).toBe(-1)
  expect((await change('old one', 'x')).code).toBe(-1)
  expect((await change('old one', new_verify_code)).code).toBe(0)
  expect((await me()).data.email).toBe(new_email)
})

test('an account that has a password can’t be taken over without it', async () => {
  // 'of eve' has exactly 6 characters and the code will be the mailed one, so the refusal can only
  // come from the password that the account already has.
  const taken = { new_email: 'eve@example.com', newPassword: 'of eve', newPassword2: 'of eve' }
  await post('/user_email/send_verify_code_to_new_email', { email: taken.new_email })
  const new_verify_code = await service.mailedCode(taken.new_email)
  const answer = await post('/user_email/update_email_and_password_directly', { ...taken, new_verify_code })
  expect(answer.code).toBe(-1)
  expect((await me()).data.email).toBe(EMAIL)
})

test('a deleted account leaves nothing, and its address is free again', async () => {
  await service.addMemos(EMAIL, [{ content: 'private' }])
  expect((await post('/user/destroy', { email: EMAIL, password: 'wrong' })).code).toBe(-1)
  expect((await post('/user/destroy', { email: EMAIL, password: 'old one' })).code).toBe(0)
  expect((await me()).code).toBe(-10)
  // A new account under the same address must not find the memo of the deleted one.
  await service.addAccount({ email: EMAIL })
  expect(await service.memos(EMAIL)).toEqual([])
})
