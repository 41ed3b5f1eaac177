/*
 * Plays the WeChat side of signing in and binding through the service's control call, and checks
 * what the pages make of each state. The WeChat tests first send the party without a state, then a
 * scan once a page shows its code. Pages come from fresh browser contexts, so a session from one
 * can't explain what another shows. The last test goes through the password form instead, from the
 * keyboard and with a failure after the credentials are sent.
 */
import { expect, test } from 'vitest'
import { pages, service, setUpServiceAndPages } from '../support/journey'
import {
  addAccount,
  editorOf,
  newPage,
  openHome,
  openSettings,
  PASSWORD,
  rowOf,
  seen,
  signInByForm,
} from './settingsPage'

setUpServiceAndPages()

/**
 * Extra fields tell the service who scanned: an identity for signing in, an email for binding.
 */
const play = (state?: string, more = {}) =>
  service.control('POST', 'outside', { party: 'wechat', state, ...more })

async function openSignIn() {
  const page = await newPage()
  await page.goto(`${pages.address}/#/login`)
  return page
}

test('the first scan asks for an account, and the second one signs in to it', async () => {
  await play()
  const email = await addAccount([{ content: '<p>mine</p>' }])
  async function scan() {
    const page = await openSignIn()
    await page.getByRole('button', { name: '使用微信登录' }).click()
    await page.getByRole('img', { name: '微信二维码' }).waitFor()
    // Sent after the picture is there, so that a code is waiting to be scanned. Both scans carry
    // the same identity, which lets the second skip the question.
    await play('scanned-to-sign-in', { identity: email })
    return page
  }
  const first = await scan()
  await seen(first, '首次使用微信登录')
  await first.getByRole('button', { name: '绑定已有账号' }).click()
  // The question's two buttons, read as one text, say the same above the form for signing in.
  await first.getByRole('heading', { name: '账号绑定' }).waitFor()
  await signInByForm(first, email, PASSWORD)
  await editorOf(first).waitFor()
  await seen(await scan(), 'mine')
})

test('an account binds WeChat and unbinds it; closing the code ends its poll', async () => {
  await play()
  const { page, email } = await openHome()
  // Installed before the settings open, so that the timers of the poll obey the test's clock.
  await page.clock.install()
  let polls = 0
  page.on(
    'request',
    (request) => (polls += Number(request.method() === 'GET' && /wechat_account/.test(request.url()))),
  )
  // Set up before the settings open, or a quick answer could be missed.
  const asked = page.waitForResponse(/wechat_account/)
  await openSettings(page, '账号')
  await asked
  const code = page.getByRole('img', { name: '微信二维码' })
  await rowOf(page, '微信').getByRole('button', { name: '绑定' }).click()
  await code.waitFor()
  // Only the built pages show whether a dialog's own styles go over those that all surfaces share.
  expect(await page.locator('.dialog-container').evaluate((dialog) => dialog.clientWidth)).toBe(300)
  await page.keyboard.press('Escape')
  await code.waitFor({ state: 'detached' })
  // Counted once the code is gone. Eleven seconds then pass on the page's clock, and neither they
  // nor opening the code again may add a request.
  const before = polls
  await page.clock.runFor(11_000)
  await rowOf(page, '微信').getByRole('button', { name: '绑定' }).click()
  await code.waitFor()
  expect(polls).toBe(before)

  await play('scanned-to-bind', { email })
  // Moves the clock on so that the next poll comes due and finds the scan.
  await page.clock.runFor(5000)
  await rowOf(page, '微信').getByRole('button', { name: '解绑' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: '解绑' }).click()
  await rowOf(page, '微信').getByRole('button', { name: '绑定' }).waitFor()
})

test('a sign-in that fails at its last step leaves no session; by keyboard the password stays hidden', async () => {
  const email = await addAccount()
  const page = await openSignIn()
  await page.locator('[name=password]').focus()
  await page.keyboard.press('Tab')
  await page.getByRole('button', { name: '显示密码' }).and(page.locator(':focus')).waitFor()
  // Enter on this button sends the form, whose complaint about the missing address appears, and
  // doesn't reveal the password.
  await page.keyboard.press('Enter')
  await seen(page, '请填写手机号码 / 邮箱')
  expect(await page.getAttribute('[name=password]', 'type')).toBe('password')
  // Who types on without looking writes into the next field.
  await page.getByRole('button', { name: '显示密码' }).focus()
  await page.keyboard.type('a1b2')
  expect(await page.inputValue('[name=captcha_code]')).toBe('a1b2')
  // Nor does a password stand there in clear that was meant for its own field.
  await page.keyboard.press('Shift+Tab')
  await page.keyboard.type('wrong')
  await page.getByRole('button', { name: '显示密码' }).click()
  // The click must give the focus back to the password, so "wrong" and "er" join to "wronger".
  await page.keyboard.type('er')
  expect(await page.inputValue('[name=password]')).toBe('wronger')
  await service.fail({ path: '/user/me', times: 1, action: 'status', value: 500 })
  await signInByForm(page, email, PASSWORD)
  await seen(page, '登录失败，请稍后再试')
  // The failure was good for one request. A session left behind would therefore sign in on this
  // reload instead of showing the form.
  await page.reload()
  await seen(page, '账号登录')
  expect(await page.evaluate(() => localStorage.getItem('kovra_auth'))).toBeNull()
})
