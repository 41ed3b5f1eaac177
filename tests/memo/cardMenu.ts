import type { Page } from 'playwright-core'

export const cardOf = (page: Page, text: string) => page.locator('.memo-card.memo', { hasText: text }).first()

/** Chooses an entry in the menu of the card with this text, or one behind another. */
export async function chooseOnCard(page: Page, text: string, ...entries: string[]): Promise<void> {
  await cardOf(page, text).hover()
  await cardOf(page, text).locator('.memo-more').click()
  for (const name of entries) await page.getByRole('menuitem', { name, exact: true }).click()
}
