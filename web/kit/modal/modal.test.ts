// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest'
import { holdSurfaces } from '../layers/surfaceStack'
import { cleanPage, mount, press, settle } from '../testing/mount'
import GlobalModal from './GlobalModal.vue'
import Modal from './Modal.vue'

afterEach(cleanPage)

const backdrop = () => document.querySelector<HTMLElement>('.backdrop')!

test('a modal comes above what is open whenever it is shown, and gives the page its scrolling back', async () => {
  const first = await mount(Modal, { show: true })
  const second = await mount(Modal, { show: true })
  // Listed in page order, not by height, so index 0 stays the first modal after it is shown again.
  const levels = () =>
    [...document.querySelectorAll<HTMLElement>('.backdrop')].map(({ style }) => +style.zIndex)
  expect(levels()[1]).toBeGreaterThan(levels()[0]!)
  first.props.show = false
  await settle()
  first.props.show = true
  await settle()
  expect(Math.max(...levels())).toBe(levels()[0])
  expect(document.body.style.overflow).toBe('hidden')
  second.unmount()
  // The lock on scrolling belongs to all open modals together: closing one keeps it while another
  // is shown, and the last one lifts it.
  expect(document.body.style.overflow).toBe('hidden')
  first.unmount()
  expect(document.body.style.overflow).toBe('')
})

test('a modal that is busy cannot be left, and one that asks first waits for the answer', async () => {
  // The spy keeps the output quiet and also proves that the Escape was heard and refused, not
  // lost.
  const log = vi.spyOn(console, 'log').mockReturnValue()
  const { emitted, props } = await mount(Modal, { show: true, loading: true, beforeClose: async () => false })
  await press('Escape')
  expect(log).toHaveBeenCalledWith('Modal close prevented due to disabled/loading state')
  props.loading = false
  await settle()
  backdrop().click()
  await settle()
  // The click on the backdrop did ask, and the answer false kept the modal open. Once the question
  // is taken away, the same modal closes on Escape.
  expect(emitted.close).toBeUndefined()
  props.beforeClose = undefined
  await settle()
  await press('Escape')
  expect(emitted.close).toHaveLength(1)
  log.mockRestore()
})

test('under a cover a surface stays open, and no key or focus reaches it, or what opens meanwhile', async () => {
  const before = await mount(Modal, { show: true })
  // The hold is shared by the whole module, so it has to be released again before the test ends,
  // or later modals would get no keys.
  holdSurfaces(true)
  const password = document.body.appendChild(document.createElement('input'))
  password.focus()
  const { emitted, unmount } = await mount(Modal, { show: true })
  // A modal opened under the cover must not take the focus from the field that lies on it.
  expect(document.activeElement).toBe(password)
  await press('Escape')
  expect([before.emitted.close, emitted.close]).toEqual([undefined, undefined])
  holdSurfaces(false)
  await press('Escape')
  // After the release one Escape reaches only the topmost surface: the later modal closes, the
  // earlier one hears nothing.
  expect([before.emitted.close, emitted.close]).toEqual([undefined, [expect.anything()]])
  unmount()
})

test('the frame of a whole view names its controls, and a click beside it changes nothing', async () => {
  const { emitted } = await mount(GlobalModal, {
    dialogVisible: true,
    width: '100vw',
    showFullScreen: true,
    showRandomWalk: true,
  })
  const buttons = [...backdrop().querySelectorAll('button')]
  expect(buttons.map(({ dataset }) => dataset.tip)).toEqual(['换一批', '退出全屏', '关闭'])
  backdrop().click()
  expect(emitted).toEqual({})
  for (const button of buttons) button.click()
  // The keys stand in the order of their first event, so this also checks which button does what.
  // The last button causes two: the close event and the update of the bound flag.
  expect(Object.keys(emitted)).toEqual(['onRandomWalk', 'onFullScreen', 'onClose', 'update:dialogVisible'])
})
