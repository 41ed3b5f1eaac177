// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest'
import { cleanPage, mount, settle } from '@web/kit/testing/mount'
import { ApiClient } from '@web/services'
import { translate } from '@web/shell/i18n'
import { openDesktopPage } from '../testing/desktopPage'
import PasswordSignIn from './PasswordSignIn.vue'

vi.mock('@web/shell/router/redirectAfterLogin', () => ({ goOnAfterLogin: vi.fn() }))
vi.mock('vue-i18n', async (original) => ({
  ...(await original()),
  useI18n: () => ({ t: (key: string) => translate(key), locale: () => 'en' }),
}))
vi.mock('./enter', () => ({ enter: async () => true }))
afterEach(() => {
  cleanPage()
  vi.restoreAllMocks()
})

const ANA = 'ana@mail.example'

const field = (name: string) => document.querySelector<HTMLInputElement>(`[name=${name}]`)!
const suggestions = () => [...(field('email').list?.options ?? [])].map(({ value }) => value)
const submit = () => document.querySelector('form')!.requestSubmit()

async function put(name: string, text: string, inputType = 'insertText') {
  field(name).value = text
  field(name).dispatchEvent(new InputEvent('input', { inputType, bubbles: true }))
  await settle()
}
const choose = (account: string) => put('email', account, 'insertReplacementText')

async function openForm(system: 'mac' | 'linux' = 'mac') {
  const { host } = await openDesktopPage(system)
  let answerPrompt!: (password: string) => void
  const touchId = new Promise<string>((resolve) => (answerPrompt = resolve))
  const prompt = vi.fn(() => touchId)
  const save = vi.fn(() => true)
  Object.assign(host.answers, {
    'credentials:list': () => [ANA],
    'credentials:get': prompt,
    'credentials:save': save,
  })
  const done = (data: unknown) => ({ kind: 'done', data, message: '' }) as const
  vi.spyOn(ApiClient, 'get').mockResolvedValue(done({ code_key: 'key', image: '/captcha.png' }))
  const signIn = vi
    .spyOn(ApiClient, 'callAuthV2')
    .mockResolvedValue(done({ auth: { access_token: 'token' } }))
  vi.spyOn(console, 'warn').mockReturnValue()
  await mount(PasswordSignIn, { title: '', submitText: '', identity: () => ({}), usesKeychain: true })
  await vi.waitFor(() => expect(document.querySelector('.captcha-picture img')).not.toBeNull())
  await put('captcha_code', 'ABCD')
  return { prompt, save, signIn, answerPrompt }
}

test('a chosen account brings its password after one prompt, also when the form is sent meanwhile', async () => {
  const { prompt, save, signIn, answerPrompt } = await openForm()
  expect(suggestions()).toEqual([ANA])
  await put('password', 'typed before')
  await choose(ANA)
  expect(field('password').value).toBe('')
  submit()
  answerPrompt('saved-1')
  await vi.waitFor(() => expect(save).toHaveBeenCalledWith({ account: ANA, password: 'saved-1' }))
  expect(prompt).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ requireBiometric: true }))
  expect(signIn.mock.calls[0]![2]).toMatchObject({ email: ANA, password: 'saved-1' })
})

test.each(['insertText', 'insertFromPaste', 'deleteContentBackward'])(
  'a saved name that comes about by %s leaves the typed password alone',
  async (inputType) => {
    const { prompt, save } = await openForm()
    await put('password', ' typed-1 ')
    await put('email', ANA, inputType)
    submit()
    await vi.waitFor(() => expect(save).toHaveBeenCalledWith({ account: ANA, password: 'typed-1' }))
    expect(prompt).not.toHaveBeenCalled()
  },
)

test('after a declined prompt the form asks for the password, and sends nothing', async () => {
  const { signIn, answerPrompt } = await openForm()
  await put('email', ANA)
  submit()
  answerPrompt('')
  await vi.waitFor(() => expect(document.body.textContent).toContain('Enter password'))
  expect(signIn).not.toHaveBeenCalled()
})

test('other systems suggest, read and save nothing', async () => {
  const { prompt, save, signIn } = await openForm('linux')
  expect(suggestions()).toEqual([])
  await choose(ANA)
  await put('password', 'typed-1')
  submit()
  await vi.waitFor(() => expect(signIn).toHaveBeenCalled())
  await settle()
  expect([...prompt.mock.calls, ...save.mock.calls]).toEqual([])
})
