/** What browsers and their extensions do to a page. */
import { expect, test } from 'vitest'
import { openChat } from '../agent/chatPage'
import { setUpServiceAndPages } from '../support/journey'

setUpServiceAndPages()

/**
 * As browsers do it: each text becomes an element with other words, again after each change. Firefox heeds no mark above
 * the body.
 */
function translatePage(): void {
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) {
    const text = texts.currentNode as Text
    if (!/\S/.test(text.data) || text.parentElement!.closest('font, body[translate=no], body [translate=no]'))
      continue
    const words = document.createElement('font')
    words.textContent = text.data.toUpperCase()
    text.replaceWith(words)
    texts.currentNode = words
  }
  setTimeout(translatePage, 20)
}

test('what is written to the agent stays as it is in a browser that translates pages', async () => {
  const { page, field, draft } = await openChat()
  await page.evaluate(`(${translatePage})()`)
  await field.pressSequentially('green tea', { delay: 30 })
  await expect.poll(draft).toBe('green tea')
})
