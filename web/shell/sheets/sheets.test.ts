// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { createServices, eventBus, usePageServices } from '@web/services'
import { createTestPage, SimulatedBrowser } from '@web/services/testing'
import { openSheet } from './SheetManager'
import { createSheetStack } from './sheetStack'
import type { SheetType } from './sheetTypes'

const { mayOpen } = vi.hoisted(() => ({ mayOpen: vi.fn<() => boolean | Promise<boolean>>() }))
vi.mock('../features', () => ({
  sheetOf: (type: SheetType) => ({ staysOpen: type === 'settings', mayOpen }),
}))

let stack: ReturnType<typeof createSheetStack>
let loading: SheetType[]
const onEmpty = vi.fn()

beforeEach(() => {
  usePageServices(createServices(new SimulatedBrowser().openWindow(), createTestPage()))
  loading = []
  onEmpty.mockClear()
  mayOpen.mockReturnValue(true)
  stack = createSheetStack({ isDrawn: (type) => !loading.includes(type), onEmpty })
  eventBus.on('open-sheet', stack.open)
})

/** From the lowest to the highest; those on their way out in brackets. */
const shown = () =>
  [...stack.entries]
    .sort((a, b) => a.props.zIndex - b.props.zIndex)
    .map(({ type, closing }) => (closing ? `(${type})` : type))
    .join(' ')
const hasLeft = (type: SheetType) =>
  stack.remove(stack.entries.find((entry) => entry.type === type && entry.closing)!)

test('asked for again, a sheet closes, or takes the new props and comes to the front', () => {
  openSheet('settings', { initialTab: 'account' })
  openSheet('shortcuts')
  openSheet('settings', { initialTab: 'ai' })
  expect(shown()).toBe('shortcuts settings')
  expect(stack.entries[0]?.props.initialTab).toBe('ai')
  openSheet('shortcuts')
  expect(shown()).toBe('(shortcuts) settings')
  openSheet('shortcuts')
  expect(shown()).toBe('(shortcuts) settings shortcuts')
  hasLeft('shortcuts')
  expect(shown()).toBe('settings shortcuts')
  stack.closeAll()
  hasLeft('settings')
  expect(onEmpty).not.toHaveBeenCalled()
  hasLeft('shortcuts')
  expect(onEmpty).toHaveBeenCalledOnce()
})

test('a double click opens a sheet and leaves it open, also where it may open a moment later', async () => {
  const click = (detail: number, type: SheetType) => {
    window.addEventListener('click', () => openSheet(type), { once: true })
    window.dispatchEvent(new MouseEvent('click', { detail }))
  }
  click(1, 'feedback')
  click(2, 'feedback')
  mayOpen.mockResolvedValue(true)
  click(1, 'summary')
  click(2, 'summary')
  await vi.waitFor(() => expect(shown()).toBe('feedback summary'))
  await Promise.resolve()
  expect(shown()).toBe('feedback summary')
  click(1, 'summary')
  await vi.waitFor(() => expect(shown()).toBe('feedback (summary)'))
})

test('a sheet that asks for itself while it opens stays as it is', () => {
  eventBus.on('editor-floating-layer-close', ({ type }) => type === 'feedback' && openSheet('feedback'))
  openSheet('feedback')
  expect(shown()).toBe('feedback')
})

test('a sheet waits for those that must be gone before it', () => {
  openSheet('settings')
  openSheet('feedback')
  openSheet('summary', {}, { closeBeforeOpen: ['settings', 'feedback', 'shortcuts'] })
  expect(shown()).toBe('(settings) (feedback)')
  hasLeft('settings')
  expect(shown()).toBe('(feedback)')
  hasLeft('feedback')
  expect(shown()).toBe('summary')
})

test('a sheet that closes before it was drawn is gone at once', () => {
  loading = ['feedback']
  openSheet('feedback')
  openSheet('feedback')
  expect(shown()).toBe('')
})

test('a sheet opens when it may, once that is known', async () => {
  mayOpen.mockReturnValueOnce(false).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  openSheet('summary')
  openSheet('feedback')
  openSheet('daily_review')
  await vi.waitFor(() => expect(shown()).toBe('daily_review'))
})
