/** Whether the user liked an answer. It stays on this device. */
import { onScopeDispose, reactive } from 'vue'
import { pageStorage } from '@web/store'
import type { AgentMessage } from '../messages/message'
import { getStoredVote, setStoredVote, type Vote, VOTE_KEY_PREFIX } from './agentChatLocalState'
import type { ChatState } from './chatState'

export function createVotes({ messageActionOwner: owner, currentConversationId }: ChatState) {
  /** What was chosen in this window. Views follow it, and it holds when the storage is full. */
  const chosen = reactive(new Map<string, Vote>())
  const keyOf = ({ role, responseId }: AgentMessage) =>
    role === 'assistant' && responseId && owner.value ? `${owner.value}:${responseId}` : ''

  const getMessageVote = (message: AgentMessage): Vote =>
    keyOf(message) && (chosen.get(keyOf(message)) ?? getStoredVote(owner.value, message.responseId))

  /** Choosing the same again takes the vote back. Answers the vote that holds now. */
  function setMessageVote(message: AgentMessage, vote: 'like' | 'dislike'): Vote {
    if (!keyOf(message)) return ''
    const next = getMessageVote(message) === vote ? '' : vote
    chosen.set(keyOf(message), next)
    setStoredVote(owner.value, message.responseId, next, currentConversationId.value)
    return next
  }

  onScopeDispose(
    pageStorage.onOtherWindowChange((key) => {
      if (key === null || key.startsWith(VOTE_KEY_PREFIX)) chosen.clear()
    }),
  )

  return { getMessageVote, setMessageVote }
}
