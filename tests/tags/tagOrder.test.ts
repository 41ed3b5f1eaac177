import { expect, test } from 'vitest'
import { setUpJourneys } from '../support/journey'

const journey = setUpJourneys()

test('among 5,000 tags one is moved by keys; neither a failed load nor a failed save replaces the order', async () => {
  const tags = (hundred: number) =>
    Array.from({ length: 100 }, (_, at) => `#t${1000 + 100 * hundred + at}`).join(' ')
  const page = await journey.open(Array.from({ length: 50 }, (_, hundred) => `<p>${tags(hundred)}</p>`))
  const sidebar = page.getByRole('tree', { name: '全部标签' })
  const first = () => sidebar.locator('.tag-label').first().innerText()
  await expect.poll(first).toBe('t1000')

  await page.route('**/tag/tree*', (route) => route.abort())
  await page.getByRole('button', { name: '全部标签' }).hover()
  await page.getByRole('button', { name: '排序', exact: true }).click()
  await page.getByText('标签排序加载失败').waitFor()
  const save = page.getByRole('button', { name: '保存', exact: true })
  expect(await save.isDisabled()).toBe(true)
  const tree = page.getByRole('tree', { name: '标签排序' })
  await tree.getByText('t1000').waitFor()
  await page.unrouteAll()
  await page.getByRole('button', { name: '重试' }).click()
  await expect.poll(() => save.isDisabled()).toBe(false)

  for (const key of ['End', 'Alt+Home', 'Alt+ArrowDown', 'Alt+ArrowUp']) await tree.press(key)
  expect(await tree.getByRole('treeitem').count()).toBeLessThan(100)
  await journey.service.fail({ path: '/tag/tree', method: 'POST', times: 1, action: 'status', value: 500 })
  for (const [message, top] of [
    ['操作失败', 't1000'],
    ['操作成功', 't5999'],
  ]) {
    await save.click()
    await page.getByRole('button', { name: '确认' }).click()
    await page.getByText(message!).waitFor()
    await expect.poll(() => page.locator('.tag-label').first().innerText()).toBe(top)
  }
})
