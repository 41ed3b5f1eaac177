/*
 * Checks that a locked page gives nothing away and comes back as it was. `openHome` brings a page
 * with a signed-in user, the tests lock it by key, by menu or by idle time, and `unlock` types the
 * password. The page keeps a hash of the password in `localStorage`, which stands in when the
 * service can't be reached. Tests of that wait for the hash before they cut the service off.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { pages, service, setUpServiceAndPages } from '../support/journey'
import { until } from '../support/processes'
import {
  choose,
  chooseInUserMenu,
  editorOf,
  loadRoute,
  openHome,
  openSettings,
  PASSWORD,
  seen,
  signInByForm,
  solveCaptcha,
  writeUnsynced,
} from './settingsPage'

setUpServiceAndPages()

const lockScreen = (page: Page) => page.locator('.lock-screen form')

/**
 * Doesn't wait for the outcome, since it also serves for wrong passwords. Callers wait for what
 * should appear.
 */
async function unlock(page: Page, password = PASSWORD) {
  await lockScreen(page).locator('input').fill(password)
  await page.keyboard.press('Enter')
}

/**
 * Null until the page has stored one.
 */
const storedHash = (page: Page) => page.evaluate(() => localStorage.getItem('lock_password'))

/** All that a screen reader could read in the page. */
async function readAloud(page: Page): Promise<string> {
  // The accessibility tree is asked for through Chromium's own protocol. It shows what assistive
  // software is given, which can differ from the visible text.
  const session = await page.context().newCDPSession(page)
  const { nodes } = await session.send('Accessibility.getFullAXTree')
  return nodes.map(({ name }) => name?.value ?? '').join('\n')
}

test('nothing of a locked page can be read or reached, and all of it comes back as it was', async () => {
  const { page, email } = await openHome([{ content: '<p>quokka memo</p>' }])
  await seen(page, 'quokka memo')
  const [memo] = await service.memos(email)
  await editorOf(page).click()
  await page.keyboard.type('half a t here')
  // Five steps back pass over " here", so the cursor stands right behind "half a t". Typing
  // "hought" after unlocking gives "half a thought here" only if text, focus and cursor have all
  // come back.
  for (let steps = 0; steps < 5; steps++) await page.keyboard.press('ArrowLeft')
  await page.keyboard.press('Control+Shift+L')
  await lockScreen(page).waitFor()
  // What opens meanwhile, and who presses keys beside the lock, finds nothing either.
  await page.evaluate((slug) => (window.location.hash = `#/mine?memo_id=${slug}`), memo!.slug)
  await page.mouse.click(5, 5)
  for (const key of ['Control+K', 'Control+/', 'Control+Z', 'Delete', 'Tab', 'Tab', 'Tab', 'Tab', '?'])
    await page.keyboard.press(key)
  expect(await page.evaluate(() => document.body.innerText)).not.toMatch(/quokka|half/)
  // Shows that the tree was really read. An empty one would pass the next check as well.
  expect(await readAloud(page)).toContain('解锁')
  expect(await readAloud(page)).not.toMatch(/quokka|half/)
  await unlock(page, 'wrong')
  await seen(page, '密码不对，请确认')
  await unlock(page)
  await page.getByText('quokka memo').waitFor()
  await page.keyboard.type('hought')
  await editorOf(page).getByText('half a thought here').waitFor()
})

test('a page that begins locked holds nothing of its user, whatever its address', async () => {
  const { page, email } = await openHome([{ content: '<p>quokka memo</p>' }])
  const [memo] = await service.memos(email)
  await page.keyboard.press('Control+Shift+L')
  await lockScreen(page).waitFor()
  // The last address names a memo. It must not open behind the lock, but does so after unlocking,
  // as the end of the test expects.
  for (const route of ['/mine', '/login_devices', `/mine?memo_id=${memo!.slug}`]) {
    await loadRoute(page, route)
    await lockScreen(page).waitFor()
    // Looks at the whole markup and not just the visible text: a page that starts locked must not
    // even hold hidden content.
    expect(await page.content()).not.toMatch(/quokka|登录设备管理<|role="dialog"/)
  }
  await unlock(page)
  await page.getByRole('dialog').getByText('quokka memo').waitFor()
})

test('all tabs lock and open together; without the service the password does that was last accepted', async () => {
  const { page } = await openHome([{ content: '<p>quokka memo</p>' }])
  // A page of the same context shares `localStorage` with the first, as two tabs of one browser
  // do.
  const other = await page.context().newPage()
  await other.goto(`${pages.address}/#/mine`)
  await seen(other, 'quokka memo')
  await chooseInUserMenu(page, '立即锁定')
  await lockScreen(other).waitFor()
  await unlock(other)
  await seen(page, 'quokka memo')

  await until('the hash', () => storedHash(page))
  await page.keyboard.press('Control+Shift+L')
  await page.reload()
  await service.fail({ path: 'check_password', times: 1000, action: 'drop' })
  await unlock(page, 'wrong')
  // Without the service a password that doesn't fit the hash can't be called wrong, so the page
  // speaks of the network instead.
  await seen(page, '网络')
  await unlock(page)
  await seen(other, 'quokka memo')

  await other.close()
  // The service still drops the check. Locking once more after a reload shows that the hash
  // outlasts both the reload and an unlocking by it.
  await page.reload()
  await seen(page, 'quokka memo')
  await page.keyboard.press('Control+Shift+L')
  await unlock(page)
  await seen(page, 'quokka memo')
})

test('sleep counts as idle time: the first move afterwards locks, and covers an open question', async () => {
  const { page } = await openHome()
  await openSettings(page, '通用')
  await choose(page, '密码锁', '5 分钟后锁定')
  await page.locator('.settings-nav').getByRole('button', { name: '账号' }).click()
  await page.getByRole('button', { name: '修改昵称' }).click()
  await page.getByRole('alertdialog').waitFor()
  await page.evaluate(() => {
    const { now } = Date
    // Moves the clock on by the five minutes chosen above while no timer has run that long, as
    // after sleep. The mouse event is then the first sign of life, and has to lock instead of
    // counting as activity.
    Date.now = () => now() + 5 * 60_000
    window.dispatchEvent(new MouseEvent('mousemove'))
  })
  await lockScreen(page).waitFor()
  // The question is hidden but not closed. After unlocking, the focus must be back inside it.
  await page.locator('[role=alertdialog]').waitFor({ state: 'hidden' })
  await until('the focus', () =>
    page.evaluate(() => Boolean(document.activeElement?.closest('.lock-screen'))),
  )
  await unlock(page)
  await until('the question', () =>
    page.evaluate(() => Boolean(document.activeElement?.closest('[role=alertdialog]'))),
  )
})

test('a forgotten password is replaced from the lock, and what was not synced is kept', async () => {
  const { page, email } = await openHome()
  await writeUnsynced(page, 'kept for me')
  await chooseInUserMenu(page, '立即锁定')
  await page.getByRole('button', { name: '忘记密码' }).click()
  // Until the page knows that the service wants a captcha, it asks in vain.
  await until('the question for a captcha', async () => {
    // `dispatchEvent` doesn't wait until the button can be clicked, as `click` would, so a try
    // made too early returns at once and the next can follow.
    await page.locator('.code-send').dispatchEvent('click')
    return page.locator('[name=captcha_code]').isVisible()
  })
  await solveCaptcha(page)
  await seen(page, '/outbox')
  await page.fill('[name=verify_code]', await service.mailedCode(email))
  await page.fill('[name=password]', 'second-2')
  await page.fill('[name=password_again]', 'second-2')
  await page.keyboard.press('Enter')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await seen(page, '账号登录')

  await service.heal()
  await signInByForm(page, email, 'second-2')
  // The memo written before the lock reaches the service only now, after signing in with the new
  // password.
  await until('the memo', async () => (await service.memos(email)).length === 1)

  // The first lock since then may come where there is no connection.
  await until('the hash', () => storedHash(page))
  await page.reload()
  await seen(page, 'kept for me')
  await service.fail({ path: 'check_password', times: 1000, action: 'drop' })
  await page.keyboard.press('Control+Shift+L')
  // Only the stored hash can answer here, so it has to be that of the new password.
  await unlock(page, 'second-2')
  await lockScreen(page).waitFor({ state: 'detached' })
  await service.heal()
})
