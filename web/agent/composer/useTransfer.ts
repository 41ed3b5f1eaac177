/** Moving an unsent chat from the panel into the agent's window. What is being written at either end is never lost. */
import { isText } from '@common/checks'
import type { TransferAnswer } from '@web/shell/windows'
import { recordOf, textOf } from '../protocol/loose'
import { useAgentChatStore } from '../store/agentChatStore'
import { type AgentQuote, normalizeQuote } from '../store/quotes'
import type { Composer } from './useComposer'

export interface AgentDraftTransfer {
  draft: string
  quote: AgentQuote | null
  owner: string
  /** Empty for a new conversation. */
  sessionId: string
  /** What a new conversation is about; empty for anything. */
  insightId: string
  memoUrls: string[]
  /** All windows can read an object address, so the picture itself need not pass through the host. */
  image: { address: string; name: string; type: string } | null
}

/** A copy of the picture's bytes: the address ends with the panel that made it. */
async function imageFrom(image: unknown) {
  const { address, name, type } = recordOf(image)
  if (!isText(address) || !address.startsWith('blob:')) return null
  const bytes = await (await fetch(address)).arrayBuffer()
  const fileName = textOf(name) || 'image.png'
  return { file: new File([bytes], fileName, { type: textOf(type) }), fileName }
}

export function useTransfer(composer: Composer, isReady: () => boolean) {
  const chat = useAgentChatStore()
  const { draft, pendingQuote, pendingImage, promptInFlight, draftChangedLocally } = composer
  let acceptingTransfer = false

  const unsent = () => [
    chat.messageActionOwner,
    draft.value,
    pendingQuote.value,
    pendingImage.value?.previewUrl,
  ]
  const isBusy = () => chat.sending || acceptingTransfer

  /** Changes whenever anything changes that a hand-over takes along. */
  const transferRevision = () =>
    JSON.stringify([...unsent(), chat.currentConversationId, chat.pendingMemoRefs])

  function exportTransfer(): AgentDraftTransfer | null {
    if (!isReady() || promptInFlight.value) return null
    const image = pendingImage.value
    return {
      draft: draft.value,
      quote: pendingQuote.value,
      owner: chat.messageActionOwner,
      sessionId: chat.currentConversationId,
      insightId: chat.pendingInsightId,
      memoUrls: [...chat.pendingMemoRefs],
      image: image && { address: image.previewUrl, name: image.fileName, type: image.file.type },
    }
  }

  /** Whether the composer holds something of its own that the arriving state would replace. */
  function wouldLose(text: string, quote: AgentQuote | null): boolean {
    const isOtherText = draft.value !== '' && draft.value !== text
    const isOtherQuote =
      pendingQuote.value !== null && JSON.stringify(pendingQuote.value) !== JSON.stringify(quote)
    return pendingImage.value !== null || (draftChangedLocally() && (isOtherText || isOtherQuote))
  }

  async function acceptTransfer(given: unknown): Promise<TransferAnswer> {
    if (!isReady()) return { ok: false, retry: true }
    const record = recordOf(given)
    const [text, sessionId, quote] = [
      textOf(record.draft),
      textOf(record.sessionId),
      normalizeQuote(record.quote),
    ]
    const isOtherUser =
      isText(record.owner) && record.owner !== '' && record.owner !== chat.messageActionOwner
    const isAnswering = chat.sending && (promptInFlight.value || sessionId !== chat.currentConversationId)
    if (!given || acceptingTransfer || isOtherUser || isAnswering || wouldLose(text, quote))
      return { ok: false }

    const owner = chat.messageActionOwner
    acceptingTransfer = true
    const image = await imageFrom(record.image).catch(() => null)
    if (sessionId) await chat.openSessionByQueryId(sessionId)
    else chat.startNewConversation()
    if (!sessionId && record.insightId) await chat.continueInsight({ insightId: textOf(record.insightId) })
    acceptingTransfer = false
    const isUnavailable = (record.image && !image) || (sessionId && (chat.errorCode || !chat.sessionDetail))
    if (isUnavailable || owner !== chat.messageActionOwner || wouldLose(text, quote)) return { ok: false }

    composer.setDraft(text, quote)
    composer.replaceImage(image)
    chat.queueMemoReferences(record.memoUrls)
    composer.consumeQueuedMemoRefs()
    return { ok: true }
  }

  /** Catches up with the conversation that the user had open last, in whichever window. */
  async function syncToLastSession(): Promise<void> {
    const hasUnsentWork = pendingImage.value || (draftChangedLocally() && (draft.value || pendingQuote.value))
    const id = chat.readLastSession()?.id
    if (!isReady() || isBusy() || hasUnsentWork || !id) return
    if (id === chat.currentConversationId) {
      await chat.refreshSessions({ silent: true })
      const session = chat.allSessions.find(({ conversation_id }) => conversation_id === id)
      const newest = session?.active_response_id || session?.last_response_id
      const isBehind = newest && newest !== (chat.activeResponseId || chat.lastResponseId)
      if (isBusy() || !isBehind || id !== chat.currentConversationId) return
    }
    await chat.openSessionByQueryId(id)
  }

  return { exportTransfer, acceptTransfer, transferRevision, syncToLastSession }
}
