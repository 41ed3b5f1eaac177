// @vitest-environment jsdom
import { h } from 'vue'
import { afterEach, expect, test } from 'vitest'
import { cleanPage, mount, settle } from '../testing/mount'
import MenuItem from './MenuItem.vue'

afterEach(cleanPage)

const choice = (text: string, isChosen: boolean) =>
  h(MenuItem, { role: 'menuitemradio', 'aria-checked': isChosen }, () => text)

// The submenu opens on its checked row, "oldest", though "newest" stands first. The left key then
// gives the focus back to the row that the submenu belongs to.
test('the right arrow key leads to the choice of a submenu, the left one back', async () => {
  const { place } = await mount(
    MenuItem,
    { hasSubmenu: true },
    { default: () => 'sort', submenu: () => [choice('newest', false), choice('oldest', true)] },
  )
  // The key goes to whatever has the focus, so each press starts where the last one led.
  const press = async (key: string) => {
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
    await settle()
    return document.activeElement!.textContent!.trim()
  }
  place.querySelector('button')!.focus()
  expect(await press('ArrowRight')).toBe('oldest')
  expect(await press('ArrowLeft')).toBe('sort')
})
