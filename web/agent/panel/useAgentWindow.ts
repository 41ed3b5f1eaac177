/** The panel's side of the agent's own window: whether that is open, and moving the unsent chat into it. */
import { ref, type Ref } from 'vue'
import { messageNotifier } from '@web/kit'
import { boundsOnScreen, host, isOhos, useBusEvents } from '@web/services'
import { passAiSwitch } from '@web/shell/ai'
import { translate } from '@web/shell/i18n'
import { useAgentChatStore } from '../store/agentChatStore'
import type AgentChatContent from '../view/AgentChatContent.vue'

export type ChatContent = InstanceType<typeof AgentChatContent>

/**
 * Either ref may be null, and then openInWindow has no view to hand over.
 */
interface Panel {
  panel: Readonly<Ref<HTMLElement | null>>
  content: Readonly<Ref<ChatContent | null>>
  closePanel(): void
}

export function useAgentWindow({ panel, content, closePanel }: Panel) {
  const chat = useAgentChatStore()
  const canOpenWindow = host.kind === 'desktop' && !isOhos()
  const agentWindowOpen = ref(false)
  const transferring = ref(false)

  /** The panel lets go only of what the window has taken, and stays if the user has written on meanwhile. */
  async function handOver(view: ChatContent, element: HTMLElement, fromTray: boolean): Promise<void> {
    const anchor = await boundsOnScreen(element)
    // Revision and record are read without a wait between them, so they describe the same state of
    // the composer.
    const revision = view.transferRevision()
    const record = view.exportTransfer()
    // Without a record there is nothing to acknowledge: the window gets the waiting links and the
    // conversation's id, and the panel stays open.
    if (!record) {
      const memoUrls = chat.consumePendingMemoRefs()
      return host.send('agent-window:open', {
        memoUrls,
        anchor,
        sessionId: chat.currentConversationId,
        fromTray,
      })
    }
    // The throw ends in openInWindow, which tells the user; nothing in the panel has been cleared
    // by then.
    if (!(await host.request('agent-window:transfer', { ...record, anchor })))
      throw new Error('Transfer not acknowledged')
    // During the wait the view may have been replaced or written in. Clearing it now would lose
    // words that the window never got.
    if (content.value !== view || view.transferRevision() !== revision) return
    chat.consumePendingMemoRefs()
    view.clearPendingImage()
    closePanel()
    await chat.selectSession('')
  }

  async function openInWindow({ fromTray = false } = {}): Promise<void> {
    // A second call during a transfer is dropped, or the same chat would be handed over twice.
    if (!passAiSwitch('shortcut') || transferring.value) return
    if (!content.value || !panel.value)
      return host.send('agent-window:open', { memoUrls: chat.consumePendingMemoRefs(), fromTray })
    transferring.value = true
    try {
      await handOver(content.value, panel.value, fromTray)
    } catch (error) {
      console.warn('The chat was not handed over', error)
      messageNotifier.showMessage(translate('floatWindow.transferFailed'), 'error')
    } finally {
      // Also reset after a failure, since a flag left on would block every later attempt.
      transferring.value = false
    }
  }

  useBusEvents({ 'agent-chat-panel:hotkey': openInWindow })
  if (canOpenWindow) {
    useBusEvents({ 'agent-window:state': ({ open }) => (agentWindowOpen.value = open) })
    // Asked after the listener is in place, so that the reply is not missed.
    host.send('agent-window:query-state')
  }

  return {
    canOpenWindow,
    agentWindowOpen,
    transferring,
    openInWindow,
    /** Brings the open window forward, with what other views have left for the chat. */
    forwardToWindow(): void {
      // The consume calls take the waiting things out of the store, so the panel does not use them
      // as well.
      host.send('agent-window:open', {
        prompt: chat.consumePrompt(),
        sessionId: chat.consumePendingSessionId(),
        insightId: chat.pendingInsightId,
        memoUrls: chat.consumePendingMemoRefs(),
      })
      // Comes after the message, which still needs the insight's id.
      chat.pendingInsight = null
    },
  }
}
