/** What the small windows of later features stand on: hand-overs to their pages, and the list of pinned ones. */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { WindowTransfer } from '@common/host/messages'
import type { MemoryWindow } from '../platform/memory'
import { openClient } from '../testing/openClient'
import { windowTransfer } from './windowTransfer'

beforeEach(() => void vi.spyOn(console, 'log').mockReturnValue())
afterEach(() => void vi.useRealTimers())

async function openSmallWindows() {
  const { app, desktop, folder } = await openClient()
  const open = (role: 'quick-note' | 'pinned-memo') =>
    app.pageWindows.open({ role, title: '', bounds: {} }) as MemoryWindow
  return { app, desktop, folder, open, registry: app.windowManager.registry }
}

const transfersTo = (window: MemoryWindow) =>
  window.sent.flatMap(({ channel, message }) =>
    channel === 'window-transfer' ? [message as WindowTransfer] : [],
  )

test('a draft is sent again until the page that starts takes it, and another window cannot answer', async () => {
  const { open } = await openSmallWindows()
  const [window, other] = [open('quick-note'), open('quick-note')]
  vi.useFakeTimers()
  const isTaken = windowTransfer(window, 'memo-draft', { content: '<p>milk</p>' })
  const [{ id }] = transfersTo(window) as [WindowTransfer]
  other.command('window-transfer:result', { id, ok: false })
  window.command('window-transfer:result', { id, ok: false, retry: true })
  await vi.advanceTimersByTimeAsync(700)
  expect(transfersTo(window)).toHaveLength(3)
  window.command('window-transfer:result', { id, ok: true })
  expect(await isTaken).toBe(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect(transfersTo(window)).toHaveLength(3)
})

test('a hand-over ends when its window closes, or when the page stays silent', async () => {
  const { open } = await openSmallWindows()
  vi.useFakeTimers()
  const [closing, silent] = [open('quick-note'), open('quick-note')]
  const outcomes = [windowTransfer(closing, 'memo-draft', 1), windowTransfer(silent, 'memo-draft', 1)]
  closing.destroy()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await Promise.all([...outcomes, windowTransfer(closing, 'memo-draft', 1)])).toEqual([
    false,
    false,
    false,
  ])
})

test('a pinned memo is found by its slug until its window closes; a restart begins with none', async () => {
  const { open, registry, folder } = await openSmallWindows()
  const [first, second] = [open('pinned-memo'), open('pinned-memo')]
  for (const win of [first, second]) registry.addWindow({ win, slug: 'local_1', height: 200 })
  expect(registry.getWindowBySlug('local_1')?.win).toBe(first)
  expect([registry.updateSlug(first.id, 'aB3'), registry.updateSlug(99, 'aB3')]).toEqual([true, false])
  expect(registry.getWindowBySlug('aB3')?.win).toBe(first)
  first.destroy()
  expect([registry.getWindowBySlug('local_1')?.win, registry.getWindowBySlug('aB3')]).toEqual([second, null])

  const later = await openClient({ folder })
  expect(later.app.windowManager.registry.allWindows.size).toBe(0)
  expect(later.app.store.get('allWindows')).toEqual([])
})
