import { expect, test } from 'vitest'
import { setUpAgent } from '../support/agent'
import { service, setUpServiceAndPages } from '../support/journey'
import { button } from '../support/pages'
import { memosOf, visit } from './world'

setUpServiceAndPages()

test('an insight goes on in the agent’s chat, whose card leads back to it', async () => {
  const { page, email } = await visit(memosOf('#garden weed'))
  await setUpAgent(service, email)
  await page.getByText('weed').hover()
  await page.locator('.memo').getByRole('button', { name: 'AI 洞察' }).click()
  // In a narrow window the chat is a page of the agent's sheet.
  await page.setViewportSize({ width: 400, height: 800 })
  await button(page, '和 Agent 继续聊').click()
  await page
    .getByRole('dialog', { name: '和 Agent 继续聊聊洞察报告' })
    .getByRole('button', { name: '立即体验' })
    .click()
  await page.locator('.memo-insight-sheet').waitFor({ state: 'detached' })

  await page.getByRole('button', { name: '笔记洞察' }).click()
  const history = page.getByRole('dialog', { name: '笔记洞察' })
  expect(await history.locator('.insight-report').innerText()).toContain('weed')
})
