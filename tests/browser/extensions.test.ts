/** What browsers and their extensions do to a page. */
import { expect, test } from 'vitest'
import { openChat, openHome } from '../agent/chatPage'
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

test.each(['open', 'closed'] as const)(
  'what is written into the field of an extension stays there: %s tree',
  async (mode) => {
    const { page } = await openHome({ memos: ['green tea'] })
    await page.locator('.user-menu-trigger').click()
    await page.getByRole('menuitem', { name: '设置' }).click()
    await page.getByRole('dialog').waitFor()
    const field = await page.evaluateHandle((mode) => {
      const panel = document.createElement('div')
      const tree = panel.attachShadow({ mode })
      tree.innerHTML = '<textarea style="position: fixed; inset: 0 0 auto auto; z-index: 9999"></textarea>'
      document.documentElement.append(panel)
      return tree.querySelector('textarea')!
    }, mode)
    await field.click()
    await page.keyboard.type('why? and how')
    expect(await field.evaluate(({ value }) => value)).toBe('why? and how')
  },
)

test('a card keeps its words where the browser hides what pages draw, and no noise is handed out as its picture', async () => {
  const { page } = await openHome({ memos: ['green tea'] })
  await page.evaluate(() => {
    CanvasRenderingContext2D.prototype.getImageData = (_x, _y, width, height) => {
      const noise = Uint8ClampedArray.from({ length: 4 * width * height }, () => 256 * Math.random())
      return new ImageData(noise, width, height)
    }
  })
  await page.locator('.memo-more').click()
  await page.getByRole('menuitem', { name: '分享' }).click()
  await page.getByText('图片未能生成').waitFor()
  expect(await page.locator('img.share-card').count()).toBe(0)
})

test('the name of a tag stays in its field while an extension corrects it', async () => {
  const { page } = await openHome({ memos: ['#garden weed'] })
  await page.getByRole('treeitem', { name: 'garden，' }).click({ button: 'right' })
  await page.getByRole('menuitem', { name: '编辑名称/图标' }).click()
  const name = page.getByRole('textbox', { name: '标签名称' })
  await name.fill('balcny')
  await page.evaluate(() => {
    const panel = document.createElement('div')
    panel.attachShadow({ mode: 'open' }).innerHTML =
      '<button style="position: fixed; inset: 0 0 auto auto; z-index: 9999">Correct it</button>'
    document.documentElement.append(panel)
  })
  await page.getByRole('button', { name: 'Correct it' }).click()
  expect(await name.inputValue()).toBe('balcny')
})
