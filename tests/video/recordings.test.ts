import { afterAll, beforeAll, expect, test } from 'vitest'
import { chooseOnCard } from '../memo/cardMenu'
import { addAccount } from '../sharing/account'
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

test('a recording is transcribed only with consent, and the former text stays in the history', async () => {
  const email = await addAccount(service)
  const page = await pages.openAs(email)
  const player = page.locator('.memo-recording')
  await player.getByRole('button', { name: '更多' }).click()
  await player.getByRole('button', { name: '重新识别' }).click()
  await page.getByRole('dialog').or(page.getByRole('alertdialog')).waitFor()
  expect((await service.requests()).filter(({ path }) => path.includes('/voice/'))).toEqual([])

  await consentToAi(service, email)
  await service.scriptAi(email, { subject: 'voice', text: '嗯，明天 a<b' })
  const other = await pages.openAs(email)
  await other.locator('.memo-recording').getByRole('button', { name: '更多' }).click()
  await other.getByRole('button', { name: '重新识别' }).click()
  await other.getByRole('button', { name: 'AI 转写' }).click()
  await other.getByText('AI 转写完成').waitFor()
  await expect
    .poll(() => service.memos(email))
    .toContainEqual(
      expect.objectContaining({
        content: '<p>明天 a&lt;b.</p>',
        files: [expect.anything(), expect.objectContaining({ content: '嗯，明天 a<b' })],
      }),
    )

  await chooseOnCard(other, '明天', '更多', '历史版本')
  await other.locator('.history-list [aria-busy=false]').waitFor()
  const versions: string[] = []
  for (const row of await other.locator('.history-row').all()) {
    await row.click()
    versions.push(await other.locator('.history-preview .memo-text').innerText())
  }
  expect(versions).toContainEqual(expect.stringContaining('记录的意义'))
})
