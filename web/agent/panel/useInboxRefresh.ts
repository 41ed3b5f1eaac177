import { onScopeDispose } from 'vue'
import { createPoller, environment } from '@web/services'
import { isAiEnabled } from '@web/shell/ai'
import { useAgentChatStore } from '../store/agentChatStore'

const INBOX_POLL_MS = 600_000

/** Keeps dots and banner current while the window is in sight. Answers a function that refreshes them now. */
export function useInboxRefresh({ leastGapMs = 0 } = {}): () => Promise<void> {
  const chat = useAgentChatStore()
  let startedAt = -Infinity

  async function refreshInbox(): Promise<void> {
    const now = environment.clock.now()
    if (!isAiEnabled() || !environment.window.isVisible() || now - startedAt < leastGapMs) return
    startedAt = now
    await chat.refreshSessions({ silent: true })
  }

  createPoller({ intervalMs: INBOX_POLL_MS, ask: refreshInbox, take() {} }).start({ waitsFirst: true })
  onScopeDispose(environment.window.listen('visible', () => void refreshInbox()))
  return refreshInbox
}
