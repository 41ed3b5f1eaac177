/**
 * The unsent text and its quote. Each change is stored at once, and nothing else ever is: so no end of the page
 * loses a word, and a window that only stands by never writes an older draft over a newer one.
 *
 * A message leaves the field when it is sent, but not the storage: there it stands in front of what is written next,
 * until the service has it.
 */
import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { environment } from '@web/services'
import { pageStorage } from '@web/store'
import {
  AGENT_CHAT_DRAFT_STORAGE_KEY,
  quoteDraftKey,
  readQuoteDraft,
  writeQuoteDraft,
} from '../store/agentChatLocalState'
import { useAgentChatStore } from '../store/agentChatStore'
import { currentUserId } from '../store/agentInsightFollowup'
import type { AgentQuote } from '../store/quotes'

interface Unsent {
  text: string
  quote: AgentQuote | null
}

const inLines = (...texts: string[]) => texts.filter(Boolean).join('\n')

export function useDraft() {
  const chat = useAgentChatStore()
  const text = shallowRef('')
  const quote = shallowRef<AgentQuote | null>(null)
  let isOwn = false
  /** What the storage held when this window last looked. */
  let storedText = ''
  /** What is on its way to the service. */
  let departed: Unsent | null = null

  const textKey = () => `${AGENT_CHAT_DRAFT_STORAGE_KEY}_${currentUserId()}`
  const readText = () => pageStorage.get(textKey()) ?? ''

  function load(): void {
    text.value = storedText = readText()
    quote.value = readQuoteDraft(chat.messageActionOwner, storedText)
    isOwn = false
    departed = null
  }

  function setDraft(nextText: string, nextQuote = quote.value): void {
    text.value = nextText
    quote.value = nextQuote
    isOwn = true
    storedText = inLines(departed?.text ?? '', nextText)
    if (!chat.messageActionOwner) return
    pageStorage.set(textKey(), storedText || null)
    writeQuoteDraft(chat.messageActionOwner, storedText, nextQuote ?? departed?.quote ?? null)
  }

  /** Empties the field. The answer is to be told whether the service took what was in it; if not, it comes back. */
  function sendOff(): (isTaken: boolean) => void {
    const sent = (departed = { text: text.value, quote: quote.value })
    setDraft('', null)
    return (isTaken) => {
      if (departed !== sent) return
      departed = null
      if (isTaken) setDraft(text.value)
      else setDraft(inLines(sent.text, text.value), quote.value ?? sent.quote)
    }
  }

  /**
   * Until the user writes here, this window shows what they write in another. What they send there goes here too, and
   * so does what they make of this text while this window is hidden.
   */
  function followOtherWindow(key: string | null): void {
    if (key !== textKey() && key !== quoteDraftKey(chat.messageActionOwner)) return
    const wasSentThere = text.value !== '' && text.value === storedText && readText() === ''
    const goesOnThere = text.value === storedText && !environment.window.isVisible()
    if (!isOwn || wasSentThere || goesOnThere) load()
    else storedText = readText()
  }

  watch(() => chat.messageActionOwner, load, { immediate: true, flush: 'sync' })
  onScopeDispose(pageStorage.onOtherWindowChange(followOtherWindow))

  return {
    draft: computed({ get: () => text.value, set: (next) => setDraft(next) }),
    pendingQuote: computed({ get: () => quote.value, set: (next) => setDraft(text.value, next) }),
    setDraft,
    sendOff,
    /** Whether the user has written in this view, as opposed to a draft that was only read from the storage. */
    draftChangedLocally: () => isOwn,
  }
}
