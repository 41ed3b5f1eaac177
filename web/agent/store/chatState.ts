/**
 * What the pieces of the chat's store share.
 *
 * Nearly everything here waits for the service, and meanwhile the user may open another conversation or leave.
 * So each step notes when it began, `const isCurrent = epoch.note()`, and applies its answer only while that
 * holds. The epoch ends with every operation on the conversation, the generation when the store is reset.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import type { Failed, Refused } from '@web/services'
import { handleAiDisabledApiError } from '@web/shell/ai'
import { useApiEnvStore, useRootStore } from '@web/store'
import type { AgentMessage } from '../messages/message'
import { agentErrorCode } from '../protocol/agentErrors'
import type { AgentSessionDetail } from '../protocol/records'
import { messageActionOwnerKey } from './agentChatLocalState'
import type { InsightContext } from './agentInsightFollowup'

function createCounter() {
  let count = 0
  return {
    end: () => void count++,
    note() {
      const noted = count
      return () => noted === count
    },
  }
}

export function createChatState() {
  const root = useRootStore()
  const apiEnv = useApiEnvStore()
  const errorMessage = ref('')
  const errorCode = ref('')

  function setError(message = '', code = ''): void {
    errorMessage.value = message
    errorCode.value = code
    if (code === 'ai_disabled') handleAiDisabledApiError('api')
  }

  return {
    epoch: createCounter(),
    generation: createCounter(),
    messageActionOwner: computed(() => messageActionOwnerKey(root.me, apiEnv.env)),

    /** Empty for a new conversation: the service names it with its first answer. */
    currentConversationId: ref(''),
    messages: ref<AgentMessage[]>([]),
    sessionDetail: shallowRef<AgentSessionDetail | null>(null),
    /** A conversation was chosen, and its turns are not here yet. Nothing can be sent meanwhile. */
    loadingSession: ref(false),
    /** The answer that is being written. */
    activeResponseId: ref(''),
    lastResponseId: ref(''),
    /** For each answer, the last frame that its message holds. */
    sequenceByResponseId: reactive<Record<string, number>>({}),
    /** From sending a turn until its answer has ended. */
    sending: ref(false),
    /** The insight that the next turn will be about. */
    pendingInsight: shallowRef<InsightContext | null>(null),

    errorMessage,
    errorCode,
    setError,
    clearError: () => setError(),
    showFailure(outcome: Refused | Failed): void {
      const isOffline = outcome.kind === 'failed' && outcome.reason === 'no-answer'
      setError(outcome.message, isOffline ? 'network_error' : agentErrorCode(outcome))
    },
  }
}

export type ChatState = ReturnType<typeof createChatState>
