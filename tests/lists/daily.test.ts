import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { pages, service, setUpServiceAndPages } from '../support/journey'
import { syncNow } from '../support/pages'

setUpServiceAndPages()

const cards = (page: Page) => page.getByRole('feed').getByRole('article')
const texts = (page: Page) => cards(page).locator('.memo-text').allTextContents()

test('a memo is written, edited, found by its tag, deleted, brought back, and restored from the bin', async () => {
  await service.addAccount({ email: 'ana@example.org', name: 'Ana' })
  await service.addMemos('ana@example.org', [{ content: '<p>call Ben</p>', created_at: 1_700_000_000 }])
  const page = await pages.openAs('ana@example.org')
  await page.getByText('call Ben').waitFor()
  await page.getByRole('textbox').first().click()
  await page.keyboard.type('#family/trips pack the tent')
  await page.keyboard.press('Escape')
  await page.keyboard.press('Control+Enter')
  await cards(page).getByText('pack the tent').waitFor()
  expect(await texts(page)).toEqual(['#family/trips pack the tent', 'call Ben'])

  await cards(page).first().dblclick()
  const editor = page.locator('article [role=textbox]')
  await editor.and(page.locator(':focus')).waitFor()
  await page.keyboard.press('Control+End')
  await page.keyboard.type('s')
  await page.keyboard.press('Control+Enter')
  await editor.waitFor({ state: 'detached' })

  await cards(page).getByText('#family/trips').click()
  await page.getByText('call Ben').waitFor({ state: 'detached' })
  expect(await texts(page)).toEqual(['#family/trips pack the tents'])
  // A new memo belongs to the tag that is shown.
  expect(await page.getByRole('textbox').first().textContent()).toBe('#family/trips ')

  const removeFirst = async () => {
    await cards(page).first().hover()
    await cards(page).first().getByRole('button', { name: '更多' }).click()
    await page.getByRole('menuitem', { name: '删除' }).click()
    await page.getByText('pack the tents').waitFor({ state: 'detached' })
  }
  await removeFirst()
  await page.getByRole('button', { name: '撤销' }).click()
  await page.getByText('pack the tents').waitFor()
  await removeFirst()

  await page.goto(`${pages.address}/#/mine?source=recycle`)
  await page.getByText('pack the tents').waitFor()
  await cards(page).first().hover()
  await cards(page).first().getByRole('button', { name: '更多' }).click()
  await page.getByRole('menuitem', { name: '恢复' }).click()
  await page.getByText('暂无内容').waitFor()
  await page.getByRole('button', { name: '全部笔记' }).first().click()
  await page.getByText('pack the tents').waitFor()
})

test('what other devices write does not move what the user reads', async () => {
  const email = 'ben@example.org'
  await service.addAccount({ email, name: 'Ben' })
  const memos = Array.from({ length: 300 }, (_, day) => ({
    content: `<p>memo ${day}. ${'and more of it '.repeat(day % 40)}</p>`,
    created_at: 1_700_000_000 + day * 86_400,
  }))
  await service.addMemos(email, memos)
  const page = await pages.openAs(email)
  await page.getByText('memo 299.').waitFor()
  await page.getByText('300', { exact: true }).waitFor()
  // The list's end is far below, with a ring that turns only where it is seen.
  const motions = () => page.evaluate(() => document.getAnimations().map(({ playState }) => playState))
  await expect.poll(motions).toEqual(['paused'])

  const list = page.locator('.home-scroller')
  while (!(await page.getByText('memo 200.').count()))
    await list.evaluate((element) => {
      element.scrollTop += 400
      return new Promise(requestAnimationFrame)
    })
  expect(await cards(page).count()).toBeLessThan(40)
  const memo = cards(page).filter({ hasText: 'memo 205.' })
  const before = (await memo.boundingBox())!

  await service.addMemos(email, [{ content: '<p>from the phone</p>' }, { content: '<p>from the watch</p>' }])
  await syncNow(page)
  await page.locator('[aria-setsize="302"]').first().waitFor()
  expect(Math.abs((await memo.boundingBox())!.y - before.y)).toBeLessThan(2)

  await page.getByRole('button', { name: '回到顶部' }).click()
  await page.getByText('from the phone').waitFor()

  // At the top, where new memos come into sight, the one that is being edited stays as well.
  await page.getByText('from the watch').dblclick()
  const edited = page.locator('.memo-card.is-editing')
  await edited.locator('[contenteditable]:focus').waitFor()
  const place = (await edited.boundingBox())!
  await service.addMemos(email, [{ content: `<p>tea${'</p><p>tea'.repeat(30)}</p>` }, { content: 'cake' }])
  await syncNow(page)
  await page.locator('[aria-setsize="304"]').first().waitFor()
  expect(Math.abs((await edited.boundingBox())!.y - place.y)).toBeLessThan(2)
})
