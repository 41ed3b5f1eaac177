/**
 * The turn that is on its way. It shows at once, and is the user's own again (in the composer) if the service
 * does not take it. It is taken with the first frame that names its response.
 */
import type { AgentMessage } from '../messages/message'
import { removeClientQuoteRecord, storeQuoteRecord } from './agentChatLocalState'
import type { ChatState } from './chatState'

export function createPendingTurn({ messages, messageActionOwner, currentConversationId }: ChatState) {
  let pending: { turn: AgentMessage; owner: string; settle: (isTaken: boolean) => void } | null = null

  function storeQuote(turn: AgentMessage, owner = messageActionOwner.value): void {
    if (turn.quoteRecord) storeQuoteRecord(owner, turn, turn.quoteRecord, currentConversationId.value)
  }

  /** The turn goes from the screen, but not from its way. Answers the function that is to be told how that ends. */
  function leave(): ((isTaken: boolean, keepsQuote?: boolean) => void) | null {
    if (!pending) return null
    const { turn, owner, settle } = pending
    pending = null
    messages.value = messages.value.filter(({ id }) => id !== turn.id)
    return (isTaken, keepsQuote = isTaken) => {
      if (!keepsQuote) removeClientQuoteRecord(owner, turn.clientMessageId ?? '')
      settle(isTaken)
    }
  }

  return {
    storeQuote,
    current: () => pending?.turn,

    /** Answers whether the service took the turn. */
    begin(turn: AgentMessage): Promise<boolean> {
      messages.value.push(turn)
      storeQuote(turn)
      return new Promise(
        (settle) => (pending = { turn: messages.value.at(-1)!, owner: messageActionOwner.value, settle }),
      )
    },

    accept(responseId: string, clientMessageId = ''): void {
      if (!pending || (clientMessageId && clientMessageId !== pending.turn.clientMessageId)) return
      const { turn, owner, settle } = pending
      pending = null
      turn.responseId = responseId
      storeQuote(turn, owner)
      settle(true)
    },

    /** With `mayHaveArrived` its quote is kept, for the day that the turn shows up in the history. */
    takeBack({ mayHaveArrived = false } = {}): void {
      leave()?.(false, mayHaveArrived)
    },
    leave,
  }
}
