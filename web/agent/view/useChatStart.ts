/**
 * The life of a conversation view: the AI gate, the start of the store, and the work that others have left for it.
 * Before the gate is passed, nothing is asked of the agent's service.
 */
import { computed, onMounted, onUnmounted, ref, watch } from 'vue'
import { environment, networkManager, useQuery } from '@web/services'
import { passAiGate } from '@web/shell/ai'
import { useAgentChatStore } from '../store/agentChatStore'
import type { useChatView } from './chatView'

export function useChatStart({ composer, focusComposer }: ReturnType<typeof useChatView>, leave: () => void) {
  const chat = useAgentChatStore()
  const { query } = useQuery()
  const agreementReady = ref(false)
  const requestedSessionId = computed(() => query.value.session_id || query.value.conversation_id || '')
  const isLoaded = computed(() => agreementReady.value && !chat.bootstrapping)
  const isOpen = computed(() => isLoaded.value && chat.isInitialized)
  let isGone = false

  const start = () =>
    chat.bootstrap({ sessionId: requestedSessionId.value || chat.consumePendingSessionId() })

  /** Where the start did not get through, or the agent was set up elsewhere meanwhile. */
  function startIfUnfinished(): void {
    if (isLoaded.value && chat.messageActionOwner && !chat.isInitialized && !chat.initializing) void start()
  }

  function onVisible(): void {
    chat.setChatVisible(true)
    if (!isOpen.value) return startIfUnfinished()
    void chat.markCurrentSessionRead()
    void chat.refreshAccess()
  }

  const endings = [
    chat.attachView(),
    environment.window.listen('visible', onVisible),
    environment.window.listen('hidden', () => chat.setChatVisible(false)),
    networkManager.onBackOnline(startIfUnfinished),
  ]
  onUnmounted(() => {
    isGone = true
    endings.forEach((end) => end())
  })

  onMounted(async () => {
    const mayOpen = await passAiGate('shortcut')
    if (isGone) return
    if (!mayOpen) return leave()
    chat.setChatVisible(environment.window.isVisible())
    agreementReady.value = true
    await start()
  })

  watch(() => chat.messageActionOwner, startIfUnfinished)
  watch(
    () => [chat.currentConversationId, chat.lastResponseId, chat.activeResponseId],
    chat.markCurrentSessionRead,
  )
  watch(requestedSessionId, (id) => isOpen.value && chat.openSessionByQueryId(id))

  /** A conversation that was asked for comes first: a prompt that came with it belongs into it. */
  function takeQueuedWork(): void {
    if (!isOpen.value) return
    if (chat.pendingSessionId) void chat.openSessionByQueryId(chat.consumePendingSessionId())
    const hasPrompt = chat.pendingPrompt !== '' && !chat.sending && !chat.loadingSession
    if (hasPrompt || chat.pendingMemoRefs.length > 0) void focusComposer()
    if (chat.pendingMemoRefs.length > 0) composer.consumeQueuedMemoRefs()
    if (hasPrompt) void composer.consumeQueuedPrompt()
  }
  watch(
    () => [
      isOpen.value,
      chat.pendingSessionId,
      chat.pendingPrompt,
      chat.pendingMemoRefs,
      chat.sending,
      chat.loadingSession,
    ],
    takeQueuedWork,
  )

  return { isLoaded, isOpen, requestedSessionId, start }
}
