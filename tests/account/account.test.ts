/*
 * Goes through registering, signing in and resetting a password as a visitor does, in a browser
 * against a running service. `visit` opens a page and returns the actions the tests are built
 * from. Captcha codes and mailed codes come from the service itself. `service.fail` makes requests
 * to a path go wrong until `service.heal`, so a test that goes on to need that path must heal
 * first.
 */
import { beforeAll, expect, test } from 'vitest'
import { pages, service, setUpServiceAndPages } from '../support/journey'
import { until } from '../support/processes'

setUpServiceAndPages()
beforeAll(async () => {
  await service.addAccount({ email: 'ana@example.org', name: 'Ana', password: 'secret-1' })
})

/** A visitor who can read captchas. */
async function visit(path: string) {
  // A picture is opened first so that the listener below is in place before the app sends its
  // first request. A captcha fetched earlier would have no known key.
  const page = await pages.open('/icons/icon.png')
  // From the picture of a captcha to its key. The page shows only the picture, but the service is
  // asked for the code by key.
  const keyOf = new Map<string, string>()
  page.on('response', async (response) => {
    if (!response.url().includes('/app/captcha')) return
    const { data } = (await response.json()) as { data: { code_key: string; image: string } }
    keyOf.set(data.image, data.code_key)
  })
  await page.goto(`${pages.address}/#${path}`)

  const fill = async (fields: Record<string, string>) => {
    // Filling a field also focuses it, so an Enter pressed afterwards goes to the last field
    // named.
    for (const [name, text] of Object.entries(fields)) await page.fill(`[name=${name}]`, text)
  }
  /** Waits for what a screen reader announces, and says where the user stands then. */
  const problem = async (message: string) => {
    await page.getByRole('alert').getByText(message).waitFor()
    return page.evaluate(() => (document.activeElement as HTMLInputElement).name)
  }
  const solveCaptcha = async () => {
    const picture = page.locator('.captcha-picture img')
    // The picture can be in the page before its response has been read here. Each try reads `src`
    // again, so a captcha that was replaced meanwhile is solved by its new key.
    const key = await until('a captcha', async () => keyOf.get((await picture.getAttribute('src'))!))
    await fill({ captcha_code: await service.captcha(key) })
    await page.keyboard.press('Enter')
  }
  return {
    page,
    fill,
    problem,
    solveCaptcha,
    async signIn(email: string, password: string) {
      await fill({ email, password })
      await solveCaptcha()
    },
    async askForCode(email: string) {
      await fill({ email })
      await page.getByRole('button', { name: '获取验证码' }).click()
      await solveCaptcha()
      // Where to find a mail that was never sent stays in sight.
      await page.getByRole('status').getByText('/outbox').waitFor()
      // Copied from a mail that parts it for the eye.
      await fill({ verify_code: (await service.mailedCode(email)).replace(/^.../, ' $& ') })
    },
  }
}

test('every mistake is told beside its field, and signing in leads to where the visitor wanted to go', async () => {
  // The wanted page is one for signed-in users, so the sign-in form appears in its place. The
  // address is compared again at the end.
  const { page, fill, problem, solveCaptcha, signIn } = await visit('/mine?tag=x')
  await page.getByRole('button', { name: '登录', exact: true }).click()
  expect(await problem('请填写手机号码 / 邮箱')).toBe('email')
  await fill({ email: 'ana@example.org' })
  // Each attempt names one mistake and puts the focus into its field, so the steps below go
  // through the checks in their order.
  await page.keyboard.press('Enter')
  expect(await problem('请填写密码')).toBe('password')

  await fill({ password: 'wrong one', captcha_code: 'a-b c' })
  // The field drops what can't belong to a code: "a-b c" becomes "abc".
  expect(await page.inputValue('[name=captcha_code]')).toBe('abc')
  await page.keyboard.press('Enter')
  // The password is wrong too, but the captcha is judged first. Only with a solved one does the
  // answer speak of the password.
  expect(await problem('图形验证码不正确')).toBe('captcha_code')
  await solveCaptcha()
  expect(await problem('账号或密码不正确')).toBe('password')

  // Nine failures are more than one attempt needs, so the page gets no further by trying again on
  // its own. `heal` ends those left over.
  await service.fail({ path: 'login_by_email', times: 9, action: 'drop' })
  await signIn('ana@example.org', 'secret-1')
  await problem('网络异常，请稍后再试')
  await service.heal()
  // Blanks around the address and the password are no part of them.
  await signIn(' ana@example.org', 'secret-1 ')
  await page.getByText('Ana').waitFor()
  expect(page.url()).toBe(`${pages.address}/#/mine?tag=x`)
  // The remembered address is used once. If it stayed, a later sign-in would lead there too.
  expect(await page.evaluate(() => localStorage.getItem('redirect_path_after_login'))).toBeNull()
})

test('a captcha that could not be loaded is there once the service is', async () => {
  await service.fail({ path: 'captcha', times: 9, action: 'drop' })
  const { page, fill, problem, solveCaptcha } = await visit('/login')
  await problem('网络异常，请稍后再试')
  await service.heal()
  await fill({ email: 'ana@example.org', password: 'secret-1' })
  // Sent without a captcha, as none has been loaded yet. The page has to fetch one now without
  // being reloaded.
  await page.keyboard.press('Enter')
  await solveCaptcha()
  await page.getByText('Ana').waitFor()
})

test('a new account needs the code from its mail; its password can be set anew', async () => {
  const email = 'new@example.org'
  const { page, fill, problem, askForCode } = await visit('/register')
  await askForCode(email)
  await fill({ nickname: 'Newcomer', password: 'secret_1', password_again: 'secret_1' })
  await page.keyboard.press('Enter')
  expect(await problem('请同意用户协议和隐私协议')).toBe('agree')
  // The complaint has put the focus on the checkbox, so the space bar ticks it.
  await page.keyboard.press('Space')
  // The account is made, but its owner doesn't hear of it: asking again must not fail.
  await service.fail({ path: 'user/register', times: 9, action: 'lose' })
  await page.getByRole('button', { name: '确定' }).click()
  await problem('网络异常，请稍后再试')
  await service.heal()
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByText('Newcomer').waitFor()

  // The first lock may come where there is no connection.
  await until('the hash', () => page.evaluate(() => localStorage.getItem('lock_password')))
  // With this request dropped, the service can't judge the password. Only the hash awaited above
  // can open the lock.
  await service.fail({ path: 'check_password', times: 9, action: 'drop' })
  await page.keyboard.press('Control+Shift+L')
  await page.fill('.lock-screen input', 'secret_1')
  await page.keyboard.press('Enter')
  await page.locator('.lock-screen').waitFor({ state: 'detached' })
  await service.heal()

  // Who is quicker than the rules of the form waits for its captcha.
  await service.fail({ path: 'app/config', times: 9, action: 'delay', value: 1000 })
  const later = await visit('/forgetpassword')
  await later.askForCode(email)
  // The blanks around them differ, yet both count as "secret 2". The one inside stays, as the
  // sign-in below shows.
  await later.fill({ password: ' secret 2', password_again: 'secret 2 ' })
  await later.page.keyboard.press('Enter')
  await later.page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await later.page.getByText('密码重置成功').waitFor()
  // The sign-in form has fields of the same names. Without this wait `signIn` could fill the form
  // that is about to go.
  await later.page.locator('[name=password_again]').waitFor({ state: 'detached' })
  await later.signIn(email, 'secret 2')
  await later.page.getByText('Newcomer').waitFor()
})

test('a sign-in from a new place needs a code, and can be read in English', async () => {
  const email = 'vera@example.org'
  await service.addAccount({ email, name: 'Vera', password: 'secret-1', verifies_new_devices: true })
  const { page, fill, problem, signIn } = await visit('/login')
  // From here on the texts are awaited in English. `signIn` still works, since it goes by field
  // names, but `askForCode` looks for a Chinese button, so the code is asked for by hand below.
  await page.getByRole('button', { name: 'English' }).click()
  await signIn(email, 'secret-1')
  await page.getByText('v***@example.org').waitFor()
  await page.getByRole('button', { name: 'Send code' }).click()
  await page.getByText('Resend in').waitFor()
  // A wrong code first: it must leave the form usable, so that the right one can follow.
  await fill({ verify_code: '000000' })
  await page.keyboard.press('Enter')
  await problem('The code is wrong')
  await fill({ verify_code: await service.mailedCode(email) })
  await page.keyboard.press('Enter')
  await page.getByText('Vera').waitFor()
})

test('a registration form that has missed what the service wants asks again, and shows the field for the code', async () => {
  await service.fail({ path: '/app/config', times: 1000, action: 'status', value: 503 })
  const { page, fill, problem } = await visit('/register')
  // The message shows that the page has already failed to get its settings. Healing before that
  // could let the first request succeed, and nothing would be tested.
  await page.locator('.snackbar').waitFor()
  await fill({
    email: 'cleo@example.org',
    nickname: 'Cleo',
    password: 'secret-1',
    password_again: 'secret-1',
  })
  await service.heal()
  // The code is left out because the form doesn't know yet that one is wanted. Sending makes it
  // ask the service again, and it stops at the field that then appears.
  await page.keyboard.press('Enter')
  expect(await problem('请填写验证码')).toBe('verify_code')
})
