import { expect, test, vi } from 'vitest'
import { openMemoryDesktop } from '../platform/memory'
import { anything, command, IpcHub, sentBy } from './ipcHub'

const pageView = (run = () => {}) => [command('page-view', anything, run)]
const newHub = () => new IpcHub({ info: vi.fn(), warn: vi.fn(), error: vi.fn() })

test.each([
  ['for everybody', pageView(), pageView()],
  ['for everybody and for one window', pageView(), sentBy('main', pageView())],
  ['for the same window', sentBy('main', pageView()), sentBy('main', pageView())],
])('a channel that is claimed twice, %s, fails at once', (_, first, second) => {
  expect(() => newHub().register(first, second)).toThrow('"page-view" is claimed twice')
})

test('each kind of window reaches its own taker of a name', () => {
  const [hub, main, quickNote] = [newHub(), vi.fn(), vi.fn()]
  hub.register(sentBy('main', pageView(main)), sentBy('quick-note', pageView(quickNote)))
  const window = openMemoryDesktop().createWindow({
    role: 'quick-note',
    title: '',
    bounds: {},
    background: '',
  })
  hub.listenTo(window)
  window.command('page-view', 'rendered')
  expect([main.mock.calls.length, quickNote.mock.calls.length]).toEqual([0, 1])
})
