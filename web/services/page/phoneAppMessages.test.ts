// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest'
import { createServices, usePageServices } from '..'
import { createTestPage, SimulatedBrowser } from '../testing'
import { canUseNativeBridge, postNativeBridgeMessage } from './phoneApp'

const message = { action: 'agent_play_select', content: { prompt: 'Why?' } }

usePageServices(createServices(new SimulatedBrowser().openWindow(), createTestPage()))
afterEach(() => void vi.unstubAllGlobals())

test('an iPhone gets the record, Android its text, and a plain browser nothing', () => {
  expect([canUseNativeBridge(), postNativeBridgeMessage(message)]).toEqual([false, false])
  const postMessage = vi.fn()
  vi.stubGlobal('nativeBridge', { postMessage })
  expect([canUseNativeBridge(), postNativeBridgeMessage(message)]).toEqual([true, true])
  vi.stubGlobal('webkit', { messageHandlers: { nativeBridge: { postMessage } } })
  postNativeBridgeMessage(message)
  expect(postMessage.mock.calls).toEqual([[JSON.stringify(message)], [message]])
})
