import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { consentToAi } from '../support/ai'
import { startTestPages, type TestPages } from '../support/pages'
import { startTestService, type TestService } from '../support/service'

let service: TestService
let pages: TestPages

beforeAll(async () => {
  service = await startTestService()
  pages = await startTestPages(service)
})
afterAll(async () => {
  await pages?.close()
  await service?.close()
})

const PATIENT = { timeout: 20_000 }
const MEMOS = ['R&amp;D plan #work', 'if a&lt;b then (.*[\\ %', '猫的名字是豆豆', 'holiday plan']

async function openWithMemos(email: string, prepare?: () => Promise<void>) {
  await service.addAccount({ email })
  await service.addMemos(
    email,
    MEMOS.map((text, index) => ({ content: `<p>${text}</p>`, created_at: 1_700_000_000 - index })),
  )
  await service.setAiPace(email, 0)
  await prepare?.()
  const page = await pages.openAs(email)
  await page.getByText('holiday plan').waitFor()
  return page
}

const shows = (page: Page, texts: string[]) =>
  expect.poll(() => page.getByRole('feed').locator('.memo-text').allTextContents(), PATIENT).toEqual(texts)
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

async function search(page: Page, text: string, ...keys: string[]) {
  await page.getByRole('searchbox').fill(text)
  for (const key of [...keys, 'Enter']) await page.keyboard.press(key)
}

test('a search is exact, offline too, and the count agrees', async () => {
  const page = await openWithMemos('exact@search.example')
  await search(page, 'plan')
  await page.getByText('笔记（2）').waitFor()
  await page.context().setOffline(true)
  const cases: [string, string[]][] = [
    ['plan r&d', ['R&D plan #work']],
    ['amp', []],
    ['a<b (.*[\\ %', ['if a<b then (.*[\\ %']],
    ['猫', ['猫的名字是豆豆']],
    ['olid', ['holiday plan']],
  ]
  for (const [text, found] of cases) {
    await search(page, text)
    await shows(page, found)
    await page.getByText(`笔记（${found.length}）`).waitFor()
  }
})

test('filters become chips, and outlast a reload and the way back', async () => {
  const page = await openWithMemos('filter@search.example')
  await search(page, 'plan')
  await page.locator('.query-bar').getByRole('button', { name: '筛选' }).click()
  const panel = page.getByRole('group', { name: '筛选' })
  await panel.getByRole('button', { name: '标签' }).click()
  await panel.getByRole('button', { name: '无标签' }).click()
  await panel.getByRole('button', { name: '搜索' }).click()
  await shows(page, ['holiday plan'])
  await page.reload()
  await shows(page, ['holiday plan'])
  await button(page, '移除 无标签').click()
  await shows(page, ['R&D plan #work', 'holiday plan'])
  await page.goBack()
  await shows(page, ['holiday plan'])
  await page.goto(`${pages.address}/#/mine?source=search&query=plan&filter={"other":7,"date":[1],"tags":`)
  await shows(page, ['R&D plan #work', 'holiday plan'])
})

test('the keyboard reaches the last searches, and the Enter of a composition does not search', async () => {
  const page = await openWithMemos('keys@search.example')
  await page.keyboard.press('Control+k')
  await page.getByRole('menuitem', { name: '那年今日' }).waitFor()
  await page.keyboard.type('holiday')
  await page.getByRole('searchbox').dispatchEvent('keydown', { key: 'Enter', isComposing: true })
  expect(page.url()).not.toContain('search')
  await page.keyboard.press('Enter')
  await shows(page, ['holiday plan'])
  await search(page, '猫')
  await shows(page, ['猫的名字是豆豆'])
  await page.getByRole('searchbox').fill('')
  await page.getByRole('menuitem', { name: 'holiday' }).waitFor()
  for (const key of ['ArrowDown', 'ArrowDown', 'ArrowDown', 'Enter']) await page.keyboard.press(key)
  await shows(page, ['holiday plan'])
})

test.each([
  ['tab', 'source=search&tab=rarode&query=secret'],
  ['page', 'source=rarode&q=secret'],
])('no question leaves the %s of AI search without consent', async (name, query) => {
  const page = await openWithMemos(`${name}@search.example`)
  await page.goto(`${pages.address}/#/mine?${query}`)
  await page.getByRole('dialog').waitFor()
  expect(JSON.stringify(await service.requests())).not.toContain('secret')
})

test('AI search says when it was cut off, and finds the memo when tried again', async () => {
  const email = 'cut@search.example'
  const page = await openWithMemos(email, () => consentToAi(service, email))
  await service.fail({ path: '/v1/search', times: 1, action: 'cut', value: 100 })
  await search(page, '我的猫叫什么？', 'Tab')
  await button(page, '重试').click()
  await shows(page, ['猫的名字是豆豆'])
  await page.reload()
  await shows(page, ['猫的名字是豆豆'])

  await page.goto(`${pages.address}/#/mine?source=rarode`)
  await page.getByRole('button', { name: /#work 我写过/ }).click()
  await shows(page, ['R&D plan #work'])
  await button(page, '导出').waitFor()
})
