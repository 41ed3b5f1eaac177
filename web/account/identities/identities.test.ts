// @vitest-environment jsdom
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { snackbarService } from '@web/kit'
import { cleanPage, mount, press, settle } from '@web/kit/testing/mount'
import { ApiClient, type Outcome } from '@web/services'
import { openDesktopPage } from '../testing/desktopPage'
import { normalizeLoginPayload } from './loginPayload'
import OtherSignIns from './OtherSignIns.vue'
import { usePendingIdentityStore } from './pendingIdentity'
import { useAppleSignIn } from './useAppleSignIn'
import { useHuaweiSignIn } from './useHuaweiSignIn'
import { useWechatSignIn } from './useWechatSignIn'

// `useWechatSignIn` reads the route during setup; an empty query gives it no code to trade.
vi.mock('vue-router', () => ({ useRoute: () => ({ query: {} }), useRouter: () => ({}) }))
vi.mock('vue-i18n', async (original) => ({
  ...(await original<object>()),
  useI18n: () => ({ t: (key: string) => key }),
}))
// `openWith` leaves fake timers and a spied `callAuthV2` behind, which would reach the next test.
afterEach(() => {
  cleanPage()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const done = (data: unknown): Outcome => ({ kind: 'done', data, message: '' })
/**
 * Any outcome but `done` counts as a poll in vain; this one plays a code that nobody has scanned
 * yet.
 */
const NOT_YET: Outcome = { kind: 'refused', code: -1, message: '', data: null }

/**
 * The composables clean up by `onScopeDispose`, so they run in a scope of their own, which is
 * stopped when the test ends.
 */
async function openWith<Way>(use: (onAnswer: (data: unknown) => unknown) => Way) {
  const { host } = await openDesktopPage('mac')
  vi.useFakeTimers()
  const onAnswer = vi.fn()
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  return { host, onAnswer, way: scope.run(() => use(onAnswer))!, request: vi.spyOn(ApiClient, 'callAuthV2') }
}

// Data that isn't a record is read as an empty one, and `auth` or `user` without an `access_token`
// makes no session.
test.each([[[]], ['text'], [null], [{ auth: {} }], [{ user: { id: 1 } }]])('%j signs nobody in', (data) => {
  expect(normalizeLoginPayload(data).session).toBeNull()
})

test('an identity travels under its own company, and its token for ten minutes', async () => {
  await openDesktopPage('ohos')
  vi.useFakeTimers()
  const pending = usePendingIdentityStore()
  pending.hold('huawei', normalizeLoginPayload({ binding_token: 'token', union_id: 'ana' }))
  // The `union_id` was held for Huawei, so WeChat's field stays empty although it reads the same
  // name.
  expect(pending.identityFields()).toMatchObject({
    binding_token: 'token',
    huawei_union_id: 'ana',
    wechat_union_id: '',
  })
  // Exactly ten minutes is already too late: the token lives only while the time is before its
  // end.
  vi.advanceTimersByTime(600_000)
  expect(pending.identityFields()).not.toHaveProperty('binding_token')
})

test('a code of WeChat expires with the twentieth answer, and one that comes after closing signs nobody in', async () => {
  const { way, request, onAnswer } = await openWith(useWechatSignIn)
  const told = vi.spyOn(snackbarService, 'info').mockReturnValue('')
  const code = done({ uniqueKey: 'key', url: 'https://wechat.example' })
  request.mockResolvedValue(NOT_YET).mockResolvedValueOnce(code)
  await way.start()
  await vi.advanceTimersByTimeAsync(120_000)
  // One request for the code and twenty polls make 21, and they are over after 60 of the 120
  // seconds.
  expect([request.mock.calls.length, told.mock.calls.length, way.info.value]).toEqual([21, 1, null])

  // The second round adds a request for its code and a poll at 3 seconds. That poll is still open
  // when `stop` comes at 3.5 seconds and is answered at 4, so the count ends at 23 and the answer
  // is dropped.
  const late = new Promise<Outcome>((resolve) =>
    setTimeout(resolve, 4000, done({ auth: { access_token: 'token' } })),
  )
  request.mockResolvedValueOnce(code).mockReturnValueOnce(late)
  await way.start()
  await vi.advanceTimersByTimeAsync(3500)
  way.stop()
  await vi.advanceTimersByTimeAsync(10_000)
  expect([request.mock.calls.length, onAnswer.mock.calls]).toEqual([23, []])
})

test('the answer from the window of Apple counts once, and only as a success of what was asked here', async () => {
  const { host, way, onAnswer } = await openWith(useAppleSignIn)
  const error = vi.spyOn(snackbarService, 'error').mockReturnValue('')
  way.start()
  expect(host.sent.at(-1)?.payload).toContain('response_type=code%20id_token&response_mode=form_post')
  const { state, nonce } = Object.fromEntries(new URL(String(host.sent.at(-1)?.payload)).searchParams)
  const answer = (changes = {}) => JSON.stringify({ code: 0, data: { sub: 'ana' }, state, nonce, ...changes })
  const wrong = ['<html>', answer({ code: -1 }), answer({ state: 'other' }), answer({ nonce: 'other' })]
  // The first right answer uses up the marks, so its repetition fails like the four wrong ones:
  // five errors in all.
  for (const data of [...wrong, answer(), answer()])
    host.push('apple-account-login-by-identity-token-web', { data })
  host.push('close-new-window', undefined)
  expect([error.mock.calls.length, onAnswer.mock.calls, way.isWaiting.value]).toEqual([
    5,
    [[{ sub: 'ana' }]],
    false,
  ])
})

test('the page is covered until the window of Apple closes, or until Escape', async () => {
  const { host } = await openDesktopPage('mac')
  // Has to be set before mounting, since `isOffered` is worked out once, when `useAppleSignIn`
  // runs.
  Object.assign(host.shared, { isStoreBuild: true })
  const { place } = await mount(OtherSignIns, {})
  for (const end of [() => host.push('close-new-window', undefined), () => press('Escape')]) {
    place.querySelector<HTMLElement>('button:last-child')!.click()
    await settle()
    expect(document.activeElement?.className).toContain('busy-cover')
    await end()
    await settle()
    expect(place.querySelector('.busy-cover')).toBeNull()
  }
})

test('the panel of Huawei gives a code to trade; cancelled or silent, it ends the wait', async () => {
  const { host, way, request, onAnswer } = await openWith(useHuaweiSignIn)
  request.mockResolvedValue(done({ binding_token: 'token' }))
  way.start()
  await vi.advanceTimersByTimeAsync(120_000)
  expect(way.isWaiting.value).toBe(false)
  // Both results come after the wait was given up and are heard all the same. The first has a
  // code, but its `status` is false, so nothing is traded; the second is JSON text with other
  // spellings of the names.
  for (const data of [{ status: false, authCode: 'no' }, '{"auth_code":"code","unionID":"ana"}'])
    host.push('huawei-account-login-result', { data })
  // Moves no time, but lets the promises of the trade run through.
  await vi.advanceTimersByTimeAsync(0)
  expect(request.mock.calls.map(([, , parameters]) => parameters?.code)).toEqual(['code'])
  expect(onAnswer).toHaveBeenCalledWith(
    expect.objectContaining({ binding_token: 'token', huawei_union_id: 'ana' }),
  )
})
