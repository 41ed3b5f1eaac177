/** Opens every unfinished text that a visible control leads to, as somebody does who looks for one. */
import type { Page } from 'playwright-core'
import { until } from '../support/processes'

const FOUND_WITHIN_MS = 5000

export async function openDrafts(page: Page): Promise<string[]> {
  const texts: string[] = []
  const read = async (selector: string) => {
    const editor = page.locator(selector).first()
    await editor.waitFor({ timeout: FOUND_WITHIN_MS }).catch(() => null)
    if (await editor.count()) texts.push(await editor.innerText())
  }
  await read('.memo-list-editor .editor-text')

  // Those of memos wait behind a button on their cards.
  const buttons = page.locator('.memo-card .memo-action', { hasText: '草稿' })
  for (let place = 0; place < (await buttons.count()); place++) {
    await buttons.nth(place).click()
    const resume = page.getByRole('button', { name: '恢复编辑', exact: true })
    const note = page.locator('.annotate-sheet-editor')
    await resume.or(note).first().waitFor()
    if (await note.count()) {
      // It is read below, with those of cards that have an edit too.
      await page.locator('.annotate-sheet-close-button').click()
      await note.waitFor({ state: 'detached' })
      continue
    }
    await resume.click()
    await read('.memo-card .editor-text')
    await page.keyboard.press('Escape')
    await until(
      'the card',
      async () => !(await page.locator('.memo-card .editor-text').count()),
      FOUND_WITHIN_MS,
    )
  }

  const slugs = await page.evaluate(() =>
    Object.keys(localStorage).flatMap((key) => /^draft:annotate:(.*)/.exec(key)?.[1] ?? []),
  )
  for (const slug of slugs) {
    const card = page.locator(`.memo-card[data-slug="${slug}"]`).first()
    if (!(await card.count())) continue
    await card.hover()
    await card.locator('.memo-more').click()
    await page.getByRole('menuitem', { name: '批注', exact: true }).click()
    await read('.annotate-sheet-editor .editor-text')
    await page.locator('.annotate-sheet-close-button').click()
    await page.locator('.annotate-sheet-editor').waitFor({ state: 'detached' })
  }

  const toggle = page.locator('[data-testid=agent-chat-panel-toggle]:visible')
  if (await toggle.count()) await toggle.click()
  await read('.agent-composer-input')
  // What was asked stands in the conversation.
  texts.push(await page.getByTestId('agent-chat-panel').innerText())
  return texts
}
