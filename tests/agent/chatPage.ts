/** The chat on its own page, for an account of each case's own. */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { setUpAgent } from '../support/agent'
import { pages, service } from '../support/journey'

let accounts = 0

export function chatOf(page: Page) {
  const field = page.locator('.agent-composer-input')
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  return {
    field,
    button,
    answer: page.locator('.is-live .is-assistant'),
    show: () => page.evaluate(`location.hash = '#/labs/agent-chat'`),
    /** The text that would be sent. */
    draft: () =>
      page.evaluate<string>(
        `Object.entries(localStorage).find(([key]) => key.startsWith('draft:agent_chat_draft'))?.[1] ?? ''`,
      ),
    async ask(question: string) {
      await button('发送').waitFor()
      await field.fill(question)
      await field.press('Enter')
      await page.locator('.is-live .is-user[data-response-id]', { hasText: question }).waitFor()
    },
  }
}

export async function openHome({ memos = [] as string[], prepare = setUpAgent } = {}) {
  const email = `user${++accounts}@example.org`
  await service.addAccount({ email })
  const slugs = await service.addMemos(
    email,
    memos.map((text) => ({ content: `<p>${text}</p>` })),
  )
  await prepare(service, email)
  const page = await pages.openAs(email)
  await page.locator('.user-menu-trigger').waitFor()
  if (memos.length > 0) await page.locator('article').first().waitFor()
  return { email, slugs, page, ...chatOf(page) }
}

/** The chat is there, and the agent has finished its greeting. */
export async function openChat(options?: Parameters<typeof openHome>[0]) {
  const opened = await openHome(options)
  await opened.show()
  await expect.poll(() => opened.answer.allInnerTexts()).toEqual([expect.stringContaining('模拟')])
  await opened.button('发送').waitFor()
  return opened
}
