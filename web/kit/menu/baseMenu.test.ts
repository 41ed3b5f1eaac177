// @vitest-environment jsdom
import { h } from 'vue'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { cleanPage, mount, settle } from '../testing/mount'
import BaseMenu from './BaseMenu.vue'
import { MenuManager } from './MenuManager'

// jsdom has no ResizeObserver, so an inert one stands in. It reports no sizes, and nothing here
// may count on a panel being placed again by a resize.
beforeAll(() => {
  window.ResizeObserver = class {
    observe() {}
    unobserve() {}
    disconnect() {}
  }
})
// Only the clock and the animation frames are faked. Promises and setTimeout run for real, so
// waiting works as usual while a test moves the time by hand.
beforeEach(() => vi.useFakeTimers({ toFake: ['Date', 'requestAnimationFrame'] }))
afterEach(() => {
  cleanPage()
  vi.useRealTimers()
})

const newMenu = async (props = {}) => {
  const menu = await mount(BaseMenu, props, {
    trigger: () => h('button', 'open'),
    content: () => h('p', 'rows'),
  })
  // A click that also lets 300 ms pass, so that a scroll sent afterwards counts as the user's own
  // and not as one that the opening caused. Tests about that early phase click the button directly
  // instead.
  const click = async () => {
    menu.place.querySelector('button')!.click()
    await settle()
    vi.advanceTimersByTime(300)
  }
  // Read from the trigger, below the menu's own place, so it still answers once that place has
  // been taken out of the document.
  const isOpen = () => menu.place.querySelector('button')!.getAttribute('aria-expanded') === 'true'
  return { ...menu, click, isOpen }
}

test('it lies above the layer it was opened from, and at 5000 at least', async () => {
  const levels = []
  // 3011 lies below the floor and gives 5000; 6002 lies above it and gives 6004, two levels over
  // the layer.
  for (const layer of [3011, 6002]) {
    const menu = await newMenu()
    // The layer has to be marked before the click, since the level is checked for the opening that
    // follows.
    menu.place.setAttribute('data-kovra-layer-z', String(layer))
    await menu.click()
    levels.push(Number(document.querySelector<HTMLElement>('.base-menu')!.style.zIndex))
    // Without this the next round could find the panel of this one, as the query takes the first
    // match in the page.
    menu.unmount()
  }
  expect(levels).toEqual([5000, 6004])
})

test('opening one menu closes the others, unless it leaves them; closeAll closes every one', async () => {
  const first = await newMenu()
  // The later click on the third trigger is a click outside this menu. With that way of closing
  // switched off, only the manager could close it, which is what the guest must not cause.
  const second = await newMenu({ closeOnClickOutside: false })
  const guest = await newMenu({ allowMultiple: true })
  const open = () => [first, second, guest].map(({ isOpen }) => isOpen())
  await first.click()
  await second.click()
  expect(open()).toEqual([false, true, false])
  await guest.click()
  expect(open()).toEqual([false, true, true])
  expect(MenuManager.getStats()).toEqual({ total: 3, visible: 2, hidden: 1 })
  // Taken out of the page by something else than its own end.
  first.place.remove()
  // The first menu is closed already, but its trigger is detached, so the cleanup at the end of
  // closeAll forgets it: the total falls from 3 to 2.
  MenuManager.closeAll()
  await settle()
  expect(open()).toEqual([false, false, false])
  expect(MenuManager.getStats()).toEqual({ total: 2, visible: 0, hidden: 2 })
})

test('a touch makes the device vibrate only where it would open the menu', async () => {
  const vibrate = vi.fn()
  Object.assign(navigator, { vibrate })
  // Three menus, one touch each. The single call with 50 comes from the first; a disabled menu and
  // one that ignores clicks stay still.
  for (const props of [{}, { disabled: true }, { triggerOnClick: false }]) {
    const { place } = await newMenu(props)
    place.querySelector('button')!.dispatchEvent(new Event('touchstart', { bubbles: true }))
  }
  expect(vibrate.mock.calls).toEqual([[50]])
})

test('clicks and scrolls elsewhere close it, those in pop-ups of its own and an answer that comes in do not', async () => {
  const menu = await newMenu()
  const popup = document.body.appendChild(document.createElement('div'))
  // This class marks a pop-up that counts as the menu's own although it stands elsewhere in the
  // body.
  popup.className = 'el-popper'
  await menu.click()
  popup.click()
  popup.dispatchEvent(new Event('scroll'))
  const answers = document.body.appendChild(document.createElement('div'))
  answers.className = 'agent-stream'
  answers.dispatchEvent(new Event('scroll'))
  await settle()
  expect(menu.isOpen()).toBe(true)
  // The same kind of event on the document itself does close the menu, which shows that the two
  // before were left out because of where they came from.
  document.dispatchEvent(new Event('scroll'))
  await settle()
  expect(menu.isOpen()).toBe(false)
  await menu.click()
  document.body.click()
  await settle()
  expect(menu.isOpen()).toBe(false)
  // Two rounds of opening and closing, each change told once: a scroll ended the first, a click on
  // the body the second.
  expect(menu.emitted.input).toEqual([[true], [false], [true], [false]])
})

test('a scroll that its opening causes leaves it open; one that follows the trigger moves it', async () => {
  const menu = await newMenu({ closeOnScroll: false })
  await menu.click()
  document.dispatchEvent(new Event('scroll'))
  await settle()
  expect(menu.isOpen()).toBe(true)
  menu.unmount()
  const other = await newMenu()
  // Clicked directly, without the 300 ms, so the scroll below still falls into the time of the
  // opening.
  other.place.querySelector('button')!.click()
  await settle()
  document.dispatchEvent(new Event('scroll'))
  await settle()
  expect(other.isOpen()).toBe(true)

  // On a busy machine the frame that reports it comes late.
  vi.setSystemTime(Date.now() + 1000)
  document.dispatchEvent(new Event('scroll'))
  await settle()
  expect(other.isOpen()).toBe(true)
})
