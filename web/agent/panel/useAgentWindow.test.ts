// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { host } from '@web/services'
import { done, openScriptedChat } from '../testing/scriptedAgent'
import { useAgentWindow } from './useAgentWindow'

// The id must be read from the chat before the insight is cleared; in the other order the message
// would lack it.
test('the open window gets the insight that the user wants to talk about, and the panel keeps none', async () => {
  const { chat, on } = openScriptedChat()
  // The scripted replies must stand ready before continueInsight asks for them.
  on('/insight-context', () => done({ insight_id: '7' }))
  on('/initialization', () => done({ initialized: true }))
  const panel = { panel: ref(null), content: ref(null), closePanel() {} }
  // The scope takes the place of a component, to which the composable would otherwise bind its
  // listeners.
  const { forwardToWindow } = effectScope().run(() => useAgentWindow(panel))!
  await chat.continueInsight({ insightId: '7' })
  const send = vi.spyOn(host, 'send')
  forwardToWindow()
  expect(send).toHaveBeenCalledWith('agent-window:open', expect.objectContaining({ insightId: '7' }))
  expect(chat.insightCard).toBe(null)
})
