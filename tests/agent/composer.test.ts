/** Writing to the agent, with real keys: chips, mentions, lines, skills and an input method. */
import { expect, test } from 'vitest'
import { getMemoUrl } from '../../common/pages/memoAddress'
import { setUpServiceAndPages } from '../support/journey'
import { openChat } from './chatPage'

setUpServiceAndPages()

/** The composer holds one memo, as a chip, and has the focus. */
async function withChip() {
  const chat = await openChat({ memos: ['green tea', 'black tea'] })
  const { page, field } = chat
  await field.pressSequentially('@tea')
  const second = page.getByRole('option').nth(1)
  const title = await second.locator('.preview').innerText()
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('Enter')
  await field.getByText(title).waitFor()
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key)
    return chat.draft()
  }
  return { ...chat, press, memo: getMemoUrl(chat.slugs[title === 'green tea' ? 0 : 1]!) }
}

test('a memo and its space are one piece for the keys, and every change can be undone', async () => {
  const { press, memo } = await withChip()
  expect(await press('a', 'ArrowLeft', 'ArrowLeft', 'b')).toBe(`b${memo} a`)
  expect(await press('ArrowRight', 'c')).toBe(`b${memo} ca`)
  expect(await press('Backspace', 'Backspace')).toBe('ba')
  expect(await press('Control+z')).toBe(`b${memo} a`)
  expect(await press('Control+a', 'Control+x')).toBe('')
  expect(await press('Control+v', 'Shift+Enter', 'Shift+Enter', 'd')).toBe(`b${memo} a\n\nd`)
  expect(await press('Backspace')).toBe(`b${memo} a\n\n`)
  expect(await press('Backspace', 'e')).toBe(`b${memo} a\ne`)
})

test('Chinese is composed on both sides of a chip, and its Enter sends nothing', async () => {
  const { page, field, press, draft, memo } = await withChip()
  const session = await page.context().newCDPSession(page)
  async function compose(letters: string, word: string) {
    await session.send('Input.imeSetComposition', { text: letters, selectionStart: 0, selectionEnd: 1 })
    await field.dispatchEvent('keydown', { key: 'Enter', isComposing: true })
    await session.send('Input.insertText', { text: word })
    await field.dispatchEvent('keydown', { key: 'Enter', keyCode: 229 })
  }
  await compose('haohe', '好喝')
  await press('Home')
  await compose('zhege', '这个')
  expect([await draft(), await page.locator('.is-user').count()]).toEqual([`这个${memo} 好喝`, 0])
  await press('Enter')
  await page.locator('.is-user a', { hasText: 'tea' }).waitFor()
})

test('a skill leaves the caret where the user goes on', async () => {
  const { page, button, draft } = await openChat()
  await button('选择技能').click()
  await page.getByRole('menuitem', { name: '书镜' }).click()
  await page.keyboard.insertText('茶经')
  expect(await draft()).toBe('书镜《茶经》 ')
})
