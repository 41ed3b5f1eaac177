/*
 * Signs in through WeChat, Huawei and Apple, whose side is played by moves sent to the test
 * service. An identity that belongs to an account brings `auth`; an unknown one brings a
 * `binding_token`, which is then spent on signing in to an existing account or on registering a
 * new one. The tests check how long codes and tokens live, how often they work and what they
 * entitle to.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Parameters } from '@common/service/signature'
import { startTestService, type TestService } from '../../tests/support/service'

interface SignedIn {
  auth?: { access_token: string }
  binding_token?: string
  uniqueKey: string
}

const ANA = { email: 'ana@mail.example', password: 'secret-1' }
let service: TestService
beforeEach(async () => {
  service = await startTestService({ folder: null, port: null })
  await service.addAccount(ANA)
})
afterEach(() => service.close())

const post = (path: string, fields: Parameters = {}) =>
  service.call<SignedIn>('POST', `/api/v2${path}`, fields)
const play = (move: object) => service.control<{ code: string }>('POST', 'outside', move)

/**
 * `fields` come last and so can replace the password, as the check with a wrong one does. Each
 * call solves a new captcha, because a captcha counts once.
 */
async function signInWith(fields: Parameters) {
  const { data } = await service.call<{ code_key: string }>('GET', '/api/v1/app/captcha')
  const captcha = { captcha_code_key: data.code_key, captcha_code: await service.captcha(data.code_key) }
  return post('/user/web/login_by_email', { ...ANA, ...captcha, ...fields })
}
async function atHuawei(identity: string) {
  const { code } = await play({ party: 'huawei', state: 'authorised', identity })
  return { code, ...(await post('/huawei_account/login_by_code', { code })).data }
}

test('a code for WeChat exists only while somebody can scan it, and signs in once', async () => {
  const newCode = () => post('/wechat_account/generate_oa_login_qrcode')
  const poll = (uniqueKey: string) => post('/wechat_account/login_by_oa_qrcode', { uniqueKey })
  const scan = () => play({ party: 'wechat', state: 'scanned-to-sign-in', identity: 'ana' })
  expect(await newCode()).toMatchObject({ code: -1, message: '本机服务不支持微信' })
  // This move also brings WeChat into play, so the request for a code that was just refused works
  // from here on.
  await play({ party: 'wechat', state: 'bound', email: ANA.email, identity: 'ana' })

  const { uniqueKey } = (await newCode()).data
  expect((await poll(uniqueKey)).code).toBe(-1)
  await scan()
  expect((await poll(uniqueKey)).data.auth).toBeDefined()
  expect((await poll(uniqueKey)).code).toBe(-1)

  const late = (await newCode()).data
  await scan()
  // The scan came in time but the poll doesn't: 181 seconds outlast the code.
  await service.advanceClock(181_000)
  expect((await poll(late.uniqueKey)).code).toBe(-1)
})

test('only a live token binds, and an account has one identity of a company', async () => {
  const expired = await atHuawei('ana')
  expect((await post('/huawei_account/login_by_code', { code: expired.code })).code).toBe(-1)
  await service.advanceClock(601_000)
  // The bare identity isn't believed without a token, and after 601 seconds the token from before
  // is no help either.
  expect((await signInWith({ huawei_union_id: 'ana' })).code).toBe(-1)
  expect((await signInWith({ huawei_union_id: 'ana', binding_token: expired.binding_token })).code).toBe(-1)

  const { binding_token, auth } = await atHuawei('ana')
  expect(auth).toBeUndefined()
  // A wrong password must not use the token up, since the next line still binds with it.
  expect((await signInWith({ binding_token, password: 'wrong' })).code).toBe(-1)
  expect((await signInWith({ binding_token })).code).toBe(0)
  expect((await atHuawei('ana')).auth).toBeDefined()
  // By now the account has the identity `ana` at Huawei, so a second one there is refused, with a
  // code of its own.
  expect((await signInWith({ binding_token: (await atHuawei('other')).binding_token })).code).toBe(-101)
})

test('Apple vouches for its own address alone', async () => {
  const email = 'hidden@privaterelay.appleid.com'
  async function atApple() {
    const { code } = await play({
      party: 'apple',
      state: 'authorised',
      identity: 'bo',
      address: email,
      nonce: 'once',
    })
    const page = await service.fetch('/apple_account/login_by_identity_token_web', {
      method: 'POST',
      body: new URLSearchParams({ id_token: code, state: 'asked' }),
    })
    const answer = JSON.parse(/<pre>(.*)<\/pre>/.exec(await page.text())![1]!) as { data: SignedIn }
    expect(answer).toMatchObject({ state: 'asked', nonce: 'once' })
    return answer.data
  }
  // There is no `verify_code` among these: the token takes its place, but only for the address
  // that Apple told.
  const fields = {
    binding_token: (await atApple()).binding_token,
    apple_sub: 'bo',
    registration_request_id: 'one',
  }
  expect((await post('/user/register', { ...fields, email: 'other@mail.example' })).code).toBe(-1)
  expect((await post('/user/register', { ...fields, email })).code).toBe(0)
  // A repeat of the same request succeeds again, while the request id alone, without the token, is
  // refused below.
  expect((await post('/user/register', { ...fields, email })).code).toBe(0)
  expect((await post('/user/register', { registration_request_id: 'one', email })).code).toBe(-1)
  expect((await atApple()).auth).toBeDefined()
})
