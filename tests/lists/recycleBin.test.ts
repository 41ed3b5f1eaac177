import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { Parameters } from '@common/service/signature'
import { service, setUpJourneys } from '../support/journey'
import { syncNow } from '../support/pages'

const journey = setUpJourneys()

const cards = (page: Page) => page.getByRole('feed').getByRole('article')

/** Opens the bin of somebody who deleted these memos. */
async function openBin(...texts: string[]): Promise<Page> {
  const deleted_at = Math.floor(Date.now() / 1000) - 3600
  const page = await journey.open([...texts.map((content) => ({ content, deleted_at })), '<p>live</p>'])
  await page.getByText('live').waitFor()
  await page.evaluate(() => (location.hash = '#/mine?source=recycle'))
  for (const text of texts) await cards(page).getByText(text.replace(/<.*?>/g, '')).waitFor()
  return page
}

/** What another device of the same user does with a memo that holds this text. */
async function onThePhone(method: string, path: string, text: string, fields: Parameters = {}) {
  const { access_token } = await service.signIn(journey.email)
  const memo = (await service.memos(journey.email)).find(({ content }) => content.includes(text))!
  const address = path.replace(':slug', memo.slug)
  expect((await service.call(method, address, { tz: '8:0', ...fields }, access_token)).code).toBe(0)
}
const restoreOnThePhone = (text: string) => onThePhone('POST', '/api/v1/memo/:slug/restore', text)
const deleteOnThePhone = (text: string) => onThePhone('DELETE', '/api/v2/memo/:slug', text)

test('a memo that another device takes out of the bin leaves it here too, and one deleted there comes', async () => {
  const page = await openBin('<p>soup</p>')
  await restoreOnThePhone('soup')
  await onThePhone('PUT', '/api/v2/memo/:slug', 'soup', { content: '<p>soup with leeks</p>' })
  await deleteOnThePhone('live')
  await syncNow(page)
  await cards(page).getByText('live').waitFor()
  expect(await cards(page).count()).toBe(1)
})

test('emptying the bin erases what the question counted, and nothing that came to it meanwhile', async () => {
  const page = await openBin('<p>soup</p>')
  await page.getByRole('button', { name: '清空回收站' }).dblclick()
  await page.getByText('回收站中的 1 条笔记').waitFor()
  await deleteOnThePhone('live')
  await syncNow(page)
  await cards(page).getByText('live').waitFor()
  await page.getByRole('button', { name: '确定清空' }).click()
  await cards(page).getByText('soup').waitFor({ state: 'detached' })
  await expect
    .poll(async () => (await service.memos(journey.email)).map(({ content }) => content).sort())
    .toEqual(['', '<p>live</p>'])
  await cards(page).getByText('live').waitFor()
})
