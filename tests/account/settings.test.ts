/*
 * Drives the settings in a browser and checks their effect in the page, in its storage and on the
 * service. The tests make their own accounts through the shared helpers, so changing a password or
 * deleting an account doesn't touch another case. Failures are ordered from the service ahead of
 * the step they should hit: those with a count of one let the next try through, while the large
 * counts hold until the service is healed. Waits for a response are set up before the action that
 * causes it. Reloads then show what was really kept.
 */
import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { pages, service, setUpServiceAndPages } from '../support/journey'
import { until } from '../support/processes'
import {
  choose,
  chooseInUserMenu,
  editorOf,
  loadRoute,
  newPage,
  openHome,
  openSettings,
  PASSWORD,
  rowOf,
  seen,
  writeUnsynced,
} from './settingsPage'

setUpServiceAndPages()

/**
 * Signs in by the address alone, so it can ask about a right or a wrong password alike. Code 0
 * means that the password matches.
 */
const isPassword = async (email: string, password: string) =>
  (
    await service.call(
      'POST',
      '/api/v1/user/check_password',
      { password },
      (await service.signIn(email)).access_token,
    )
  ).code === 0

test('only words that are cut have a tooltip', async () => {
  const tag = 'a-tag-with-a-name-that-is-longer-than-the-sidebar'
  const { page } = await openHome([{ content: `<p>#${tag} #short</p>` }])
  const tooltipOf = async (words: Locator) => {
    // The title is read after the pointer is on the words, so it may be set as late as the hover.
    // Words that fit have an empty title, not a missing one.
    await words.hover()
    return words.getAttribute('title')
  }
  const label = page.locator('.tag-label')
  expect(await tooltipOf(label.filter({ hasText: tag }))).toBe(tag)
  expect(await tooltipOf(label.filter({ hasText: 'short' }))).toBe('')
  await openSettings(page, '通用')
  expect(await tooltipOf(page.getByRole('button', { name: '外观: ' }))).toBe('')
})

test('Shift and Tab lead to the last control of the settings, and show it', async () => {
  const { page } = await openHome()
  // The low window leaves little room for the settings, so the last control has to be scrolled to.
  await page.setViewportSize({ width: 1000, height: 400 })
  await chooseInUserMenu(page, '设置')
  await page.locator('.settings-nav-row').first().focus()
  // Going back from the first row wraps around to the last control.
  await page.keyboard.press('Shift+Tab')
  const place = await page.locator(':focus').boundingBox()
  // The box is measured from the top of the window, so a lower edge under 400 lies inside it.
  expect(place!.y + place!.height).toBeLessThan(400)
})

test('preferences take effect at once and outlast a reload; a failed save leaves the old value', async () => {
  const { page } = await openHome()
  const looks = () =>
    page.evaluate(() => [
      document.documentElement.dataset.theme,
      document.documentElement.classList.contains('font-20'),
    ])
  await openSettings(page, '通用')
  await choose(page, '外观', '深色')
  await choose(page, '正文字号', '20')
  // The pair becomes one string for comparing: the theme, a comma, and whether the class for size
  // 20 is set.
  await until('the new looks', async () => String(await looks()) === 'dark,true')

  // The pattern ends with the address and asks for POST, so reading the settings isn't refused.
  // One refusal is used up by the first switch, and the second one saves.
  await service.fail({ path: '/user_setting/?$', method: 'POST', times: 1, action: 'code', value: -1 })
  const refusal = page.waitForResponse(
    (response) => response.request().method() === 'POST' && /user_setting/.test(response.url()),
  )
  await page.getByRole('switch', { name: '笔记折叠' }).click()
  await refusal
  // Pictures stay as they are for whoever has never chosen.
  await page.getByRole('switch', { name: '上传原图', checked: true }).click()
  await page.getByRole('switch', { name: '上传原图', checked: false }).waitFor()
  // Checked after another preference was saved, so that this later save can't have brought the
  // refused value back.
  expect(await page.getByRole('switch', { name: '笔记折叠' }).isChecked()).toBe(false)

  // The refusal comes before the texts of the other language.
  const texts = page.waitForResponse(/assets\/en-/)
  // Holds the English texts back until the failed save is answered. The promise is declared
  // further down, which works because the handler first runs after the choice of a language.
  await page.route(/assets\/en-/, async (route) => {
    await failure
    await route.continue()
  })
  await service.fail({ path: 'update_profile', times: 1, action: 'status', value: 500 })
  const failure = page.waitForResponse(/update_profile/)
  await choose(page, '语言（全平台）', 'English')
  // The late texts must have arrived in full before the check, or the old language might just not
  // have been replaced yet.
  await (await texts).finished()
  await until('the language from before', () => page.evaluate(() => document.documentElement.lang === 'zh'))
  await rowOf(page, '语言（全平台）').getByText('简体中文').waitFor()
  const saved = page.waitForResponse(/update_profile/)
  // The one failure is spent, so this choice is saved. The promise that the route waits for is
  // settled by now and holds nothing back.
  await choose(page, '语言（全平台）', 'English')
  await saved
  // The Chinese placeholder contains 想法, so a placeholder without it shows that the editor has
  // changed language too.
  await page.locator('.memo-list-editor [data-placeholder]:not([data-placeholder*=想法])').waitFor()
  // The focus must still be on the button that opened the menu, now under its English label.
  expect(await page.evaluate(() => document.activeElement?.ariaLabel)).toBe(
    'Language (all platform): English',
  )
  // The reload reads what is stored, so it has to wait until the new language is there.
  await until('the stored language', () => page.evaluate(() => localStorage.getItem('me')?.includes('"en"')))
  await page.reload()
  await seen(page, 'All Tags')
  expect(await looks()).toEqual(['dark', true])
})

test('a narrow window shows the tabs and their panes one at a time', async () => {
  const { page } = await openHome()
  await page.setViewportSize({ width: 400, height: 700 })
  await page.locator('.home-header > .icon-button').first().click()
  await chooseInUserMenu(page, '设置')
  await page.locator('.settings-nav').getByRole('button', { name: '账号' }).click()
  await seen(page, '附件空间')
  // The pane takes the place of the tabs here, and the way back brings them again.
  expect(await page.locator('.settings-nav').count()).toBe(0)
  await page.getByRole('button', { name: '返回' }).click()
  await page.locator('.settings-nav').waitFor()
})

test('a row of the sidebar can be hidden and moved back, and shows itself while it is chosen', async () => {
  const { page } = await openHome()
  const row = page.getByRole('button', { name: '微信输入', exact: true })
  async function move(way: string) {
    await page.getByRole('button', { name: '「微信输入」的选项' }).click()
    await page.getByRole('menuitem', { name: way }).click()
  }
  await move('隐藏入口')
  await row.waitFor({ state: 'hidden' })
  // The row is still hidden by choice, but its own route is open, so it must show. That also makes
  // its menu reachable for moving it back.
  await loadRoute(page, '/mine?source=wechat')
  await row.waitFor()
  await seen(page, '本机服务不支持微信')
  await move('移回侧边栏')
  // With the row moved back, the sidebar has nothing left to keep under this button.
  await page
    .locator('.sidebar')
    .getByRole('button', { name: '更多', exact: true })
    .waitFor({ state: 'detached' })
})

test('password and address change without losing what is not synced', async () => {
  const { page, email } = await openHome()
  // From here on the service refuses memos, so this one exists in the client alone through both
  // changes.
  await writeUnsynced(page, 'still here')
  await openSettings(page, '账号')
  await rowOf(page, '密码').getByRole('button').click()
  await page.fill('[name=oldPassword]', PASSWORD)
  await page.fill('[name=newPassword]', 'second-2')
  await page.fill('[name=newPassword2]', 'second-2')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: '确定' }).click()
  await page.locator('[name=oldPassword]').waitFor({ state: 'detached' })
  // Asks the service, since a closed form doesn't prove that the old password stopped working.
  expect([await isPassword(email, PASSWORD), await isPassword(email, 'second-2')]).toEqual([false, true])

  const moved = `moved-${email}`
  await rowOf(page, email).getByRole('button').click()
  // The old password must be refused here, and the form stays open for the new one.
  await page.fill('[name=password]', PASSWORD)
  await page.keyboard.press('Enter')
  await seen(page, '密码不正确')
  await page.fill('[name=password]', 'second-2')
  await page.keyboard.press('Enter')
  await page.fill('[name=new_email]', moved)
  await page.keyboard.press('Enter')
  await page.locator('[name=new_verify_code]').waitFor()
  // The code goes to the new address, and is fetched once its field shows that it was asked for.
  await page.fill('[name=new_verify_code]', await service.mailedCode(moved))
  await page.keyboard.press('Enter')
  await rowOf(page, moved).waitFor()
  // Neither password may be left in the page's storage after having been typed into these forms.
  expect(await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))).not.toMatch(
    /secret-1|second-2/,
  )

  await service.heal()
  await page.reload()
  // Exactly one memo under the new address: it was neither lost nor sent twice.
  await until('the memo', async () => (await service.memos(moved)).length === 1)
})

test('other devices are signed out; signing out all of them asks about what is not synced', async () => {
  const { page, email } = await openHome()
  // A second context for the same account counts as another device.
  const other = await pages.openAs(email, await newPage())
  await openSettings(other, '设备')
  await seen(other, '当前设备')
  await writeUnsynced(page, 'not yet')
  await openSettings(page, '设备')
  const agree = () => page.getByRole('alertdialog').getByRole('button', { name: '退出登录' }).click()
  await page.locator('.devices .list').getByRole('button', { name: '退出登录' }).click()
  await agree()
  await seen(page, '已退出登录')
  // The other page learns on loading that its session has ended.
  await other.reload()
  await seen(other, '账号登录')

  await page.getByRole('button', { name: '退出所有设备' }).click()
  await agree()
  // Choosing to wait closes the question, and no request to revoke the sessions may have gone out.
  await page.getByRole('button', { name: '等待同步' }).click()
  await page.getByRole('alertdialog').waitFor({ state: 'detached' })
  expect((await service.requests()).filter(({ path }) => path.includes('revoke_all'))).toEqual([])
  await page.getByRole('button', { name: '退出所有设备' }).click()
  await agree()
  await page.getByRole('button', { name: '强制退出' }).click()
  await seen(page, '账号登录')
})

test('deleting the account leaves nothing in the client; a failed request deletes nothing', async () => {
  const { page, email } = await openHome([{ content: '<p>quokka</p>' }])
  await seen(page, 'quokka')
  await editorOf(page).click()
  // Typed but not sent, so the client holds a draft besides the memo.
  await page.keyboard.type('quokka draft')
  // Gathers the local storage and the rows of all IndexedDB tables into one string, so a leftover
  // is found wherever it lies.
  const kept = () =>
    page.evaluate(async () => {
      const done = <Result>(request: IDBRequest<Result>) =>
        new Promise<Result>((resolve) => (request.onsuccess = () => resolve(request.result)))
      const rows: unknown[] = [localStorage]
      for (const { name } of await indexedDB.databases()) {
        const database = await done(indexedDB.open(name!))
        for (const table of database.objectStoreNames)
          rows.push(await done(database.transaction(table).objectStore(table).getAll()))
        // An open connection would block the client from deleting the database.
        database.close()
      }
      return JSON.stringify(rows)
    })
  await openSettings(page, '账号')
  await page.getByRole('button', { name: '注销账号并删除所有数据' }).click()
  await page.fill('[name=email]', email)
  await page.fill('[name=password]', PASSWORD)
  await service.fail({ path: 'destroy', times: 1, action: 'status', value: 500 })
  await page.getByRole('button', { name: '永久删除' }).click()
  await page.locator('.form-problem').waitFor()
  expect(await kept()).toContain('quokka')

  // The form is still filled in from the failed try, and the failure was good for one request.
  await page.getByRole('button', { name: '永久删除' }).click()
  await seen(page, '账号已注销')
  expect(await kept()).not.toMatch(/quokka|mail\.example/)
})

test('a captured hotkey works at once, the old one stops, and capturing fires nothing', async () => {
  const { page } = await openHome()
  await openSettings(page, '快捷键')
  const field = rowOf(page, '启用密码锁').locator('.shortcut-key-input')
  await rowOf(page, '回到首页').locator('.shortcut-key-input').click()
  // This is the lock's own key. While another field captures, it must be refused and must not lock
  // the page.
  await page.keyboard.press('Shift+Control+L')
  await seen(page, '快捷键已被绑定')
  await page.keyboard.press('Escape')
  await field.click()
  await page.keyboard.press('Control+Alt+J')
  await field.getByText('Ctrl+Alt+J').waitFor()

  await rowOf(page, '发布笔记').getByRole('button').click()
  // Ctrl+Enter publishes until now. Clicking it here takes it away, so that the line break can
  // have it.
  await page.getByRole('menuitemcheckbox', { name: 'Ctrl + Enter' }).click()
  await page.keyboard.press('Escape')
  // The menu must be gone before the next row is clicked.
  await page.getByRole('menu').waitFor({ state: 'detached' })
  await rowOf(page, '换行').getByRole('button').click()
  await page.getByRole('menuitemcheckbox', { name: 'Ctrl + Enter' }).click()
  await page.keyboard.press('Escape')
  await page.getByRole('menu').waitFor({ state: 'detached' })
  await page.locator('.settings').getByRole('button', { name: '关闭' }).click()

  await editorOf(page).click()
  await page.keyboard.type('one')
  // The lock's former key. If it still worked, the words typed next would not reach the editor.
  await page.keyboard.press('Control+Shift+L')
  await page.keyboard.press('Control+Enter')
  await page.keyboard.type('two')
  // Two paragraphs in the editor show that Ctrl+Enter broke the line and didn't publish "one".
  expect(await editorOf(page).locator('p').allTextContents()).toEqual(['one', 'two'])
  await page.keyboard.press('Control+Alt+J')
  await seen(page, '请输入账号密码')
})

test('duplicates go to the recycle bin, and no success is claimed without a sync', async () => {
  const twin = { content: '<p>twin</p>', created_at: '2025-01-02 03:04:05' }
  // Three memos agree in text and time, and the fourth differs in time. One of the three stays, so
  // two are duplicates and two memos remain.
  const { page, email } = await openHome([twin, twin, twin, { ...twin, created_at: '2025-02-02 03:04:05' }])
  const cards = page.locator('.memo-list').getByText('twin')
  await until('four memos', async () => (await cards.count()) === 4)
  await openSettings(page, '实验室')
  await page.getByRole('button', { name: '删除重复笔记' }).click()
  await seen(page, '找到 2 条重复的笔记')
  // Without a method this hits reading and writing memos alike, so the deletions stay in the
  // client for now.
  await service.fail({ path: '/memo', times: 1000, action: 'status', value: 503 })
  await page.getByRole('button', { name: '确认', exact: true }).click()
  await seen(page, '已将 2 条重复的笔记移入回收站')
  await until('two memos', async () => (await cards.count()) === 2)
  await service.heal()
  await page.reload()
  // After the reload the service must hold two deleted memos, which means the deletions waited for
  // it.
  await until(
    'the deletions',
    async () => (await service.memos(email)).filter(({ deleted_at }) => deleted_at).length === 2,
  )
})
