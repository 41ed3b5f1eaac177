import { readFile } from 'node:fs/promises'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { pages, service, setUpServiceAndPages } from '../support/journey'
import { syncNow } from '../support/pages'
import { addAccount, PICTURE, uploaderTo } from './account'
import { differenceOf, STYLES, WITHOUT_BLUR } from './pictures'

setUpServiceAndPages()

async function open(email: string): Promise<Page> {
  const page = await pages.openAs(email)
  await page.setViewportSize({ width: 800, height: 1100 })
  // The whole card shall be in sight.
  await page.addStyleTag({ content: `:root { --sheet-max-height: 1000px !important } ${WITHOUT_BLUR}` })
  return page
}

async function share(page: Page, text: string) {
  await page.getByRole('article').filter({ hasText: text }).locator('.memo-more').click()
  await page.getByRole('menuitem', { name: '分享' }).click()
  await page.locator('img.share-card').waitFor({ timeout: 90_000 })
}

async function expectPictureOfCard(page: Page, name?: string) {
  const card = page.locator('.shareMemoCard')
  async function difference() {
    await card.locator('img.share-card').waitFor()
    const shots = [
      await card.screenshot({ style: '.shareMemoCard > .live { opacity: 0 }' }),
      await card.screenshot({ style: '.share-card { opacity: 0 }' }),
    ]
    return page.evaluate(
      differenceOf,
      shots.map((shot) => shot.toString('base64')),
    )
  }
  // The card may be changing still, or have changed between the two.
  await expect.poll(difference, { message: name }).toBeLessThan(0.002)
}

test('the picture of each style equals its card, also where the address of a photo has expired', async () => {
  const page = await open(await addAccount(service))
  await page.getByText('old plan').waitFor()
  await page.route(/photo\.png\?/, (route) => route.fulfill({ status: 403 }), { times: 1 })
  await share(page, '记录的意义')
  expect(await page.locator('.shareMemoCard img.oss').count()).toBe(1)
  for (const name of STYLES) {
    await page.getByRole('button', { name }).click()
    await expectPictureOfCard(page, name)
  }
}, 300_000)

test('what is switched off while a picture is made is not in it, and stays off', async () => {
  const page = await open(await addAccount(service, 'Secret Name'))
  await share(page, '记录的意义')
  await page.getByRole('button', { name: '卡片设置' }).click()
  for (const name of ['显示 kovra 标志', '显示个人信息', '显示笔记标签'])
    await page.getByRole('menuitemcheckbox', { name }).click()
  await page.keyboard.press('Escape')
  await expectPictureOfCard(page)

  await page.keyboard.press('Escape')
  await page.locator('.shareMemoCard').waitFor({ state: 'detached' })
  await share(page, '记录的意义')
  expect(await page.locator('.shareMemoCard').textContent()).not.toMatch(/Secret|读书/)
  // A browser that copies the picture gives this along with it.
  const description = await page.locator('img.share-card').getAttribute('alt')
  expect(description).toContain('记录的意义')
  expect(description).not.toContain('读书')
})

test('a card follows what another device writes in its memo, and goes with it', async () => {
  const email = await addAccount(service)
  const page = await open(email)
  await share(page, 'old plan')
  const { slug } = (await service.memos(email)).find(({ content }) => content.includes('old plan'))!
  const { access_token } = await service.signIn(email)
  await service.call('PUT', `/api/v2/memo/${slug}`, { content: '<p>new plan</p>' }, access_token)
  await syncNow(page)
  await page.locator('.shareMemoCard').getByText('new plan').waitFor()
  await expectPictureOfCard(page)
  const photo = await (await uploaderTo(service, email))('photo.png', 'image/png', PICTURE)
  await service.call('PUT', `/api/v2/memo/${slug}`, { file_ids: [photo] }, access_token)
  await syncNow(page)
  await page.locator('.shareMemoCard').waitFor({ state: 'detached' })
  await share(page, 'new plan')
  await page.locator('.shareMemoCard').waitFor()
  await service.call('DELETE', `/api/v2/memo/${slug}`, {}, access_token)
  await syncNow(page)
  await page.locator('.shareMemoCard').waitFor({ state: 'detached' })
})

test('a card that changes while the page is locked has its whole picture afterwards', async () => {
  const account = { email: 'locks@example.org', name: 'Ana', password: 'secret-1' }
  await service.addAccount(account)
  await service.addMemos(account.email, [{ content: `<p>${'old plan '.repeat(50)}</p>` }])
  const page = await open(account.email)
  await share(page, 'old plan')
  await page.keyboard.press('Control+Shift+L')
  const password = page.locator('.lock-screen input')
  await password.waitFor()
  await service.addMemos(account.email, [{ content: '<p>from the phone</p>' }])
  await syncNow(page)
  await page.locator('.shareMemoCard').getByText('2 MEMOS').waitFor({ state: 'attached' })
  // A picture would be there by then.
  await page.waitForTimeout(2000)
  await password.fill(account.password)
  await page.keyboard.press('Enter')
  await password.waitFor({ state: 'detached' })
  await expectPictureOfCard(page)
})

test('a drawing that says it is huge stays within its text, in lists and on cards', async () => {
  const email = await addAccount(service)
  await service.addMemos(email, [{ content: '<p>drawn<svg width="9000" height="9000"><rect /></svg></p>' }])
  const page = await open(email)
  await share(page, 'drawn')
  for (const text of ['article .memo-text', '.shareMemoCard .content']) {
    const drawing = page.locator(`${text} p:has-text("drawn") svg`).first()
    const [box, line] = [await drawing.boundingBox(), await drawing.locator('..').boundingBox()]
    expect(box!.width).toBeLessThanOrEqual(line!.width)
    expect(box!.height).toBeLessThan(1000)
  }
})

test('a memo of 5,000 characters is saved whole, twice as fine as the page', async () => {
  const email = await addAccount(service)
  await service.addMemos(email, [
    { content: `<p>${'长文字。'.repeat(1250)}</p>`, created_at: '2026-03-05T12:00:00Z' },
  ])
  const page = await open(email)
  await share(page, '长文字')
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.locator('img.share-card').click({ position: { x: 50, y: 50 } }),
  ])
  expect(download.suggestedFilename()).toMatch(/^kovra_20260305_\w+\.png$/)
  const png = await readFile(await download.path())
  const height = await page.$eval('.shareMemoCard', ({ clientHeight }) => clientHeight)
  expect([png.readUint32BE(16), png.readUint32BE(20)]).toEqual([720, height * 2])
})
