import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import {
  AGENT_ERROR_INIT_IN_PROGRESS,
  agentApi,
  agentErrorCode,
  type AgentInitialization,
  messageOf,
  normalizeInitialization,
  onboardingEntrySource,
} from '@web/agent'
import { createPoller, debounce } from '@web/services'
import { passAiGate } from '@web/shell/ai'
import { translate } from '@web/shell/i18n'

const INIT_POLL_INTERVAL_MS = 2500

interface Listeners {
  /** Gets the data of every answer: it may hold the points too. */
  onAnswer(data: unknown): void
  /** `isNew` when this screen has seen the setup end. */
  onInitialized(isNew: boolean): void
}

/** Makes sure that the agent exists: asks, sets it up where needed, and waits until the service has done so. */
export function useAgentInitialization({ onAnswer, onInitialized }: Listeners) {
  const state = shallowRef<AgentInitialization>(normalizeInitialization(null))
  /** False until the first request has ended, well or badly. */
  const hasAsked = ref(false)
  /** Why the service has not said whether the agent exists. */
  const statusError = ref('')
  const initializationLoading = ref(false)
  let isActive = false

  function apply(data: unknown) {
    state.value = normalizeInitialization(data)
    onAnswer(data)
  }

  const poller = createPoller({
    intervalMs: INIT_POLL_INTERVAL_MS,
    ask: () => agentApi.getInitializationStatus(),
    take(outcome) {
      if (outcome.kind === 'done') apply(outcome.data)
      if (state.value.initialized) finish(true)
    },
  })

  function finish(isNew: boolean) {
    poller.stop()
    if (isActive) onInitialized(isNew)
  }

  function waitForSetup() {
    state.value = { ...state.value, status: state.value.status ?? 'initializing' }
    if (isActive && !poller.isRunning) poller.start()
  }

  /** An address leads to this screen past the AI gate. The setup reads the user's memos, so it asks the gate itself. */
  async function triggerInitialization() {
    if (!(await passAiGate('deeplink')) || !isActive || initializationLoading.value) return
    initializationLoading.value = true
    const outcome = await agentApi.initialize(onboardingEntrySource())
    initializationLoading.value = false
    if (outcome.kind === 'done') {
      apply(outcome.data)
      if (state.value.initialized) finish(true)
      else waitForSetup()
    } else if (agentErrorCode(outcome) === AGENT_ERROR_INIT_IN_PROGRESS) {
      state.value = { ...state.value, status: 'initializing' }
      waitForSetup()
    }
  }

  async function refreshInitializationFlow() {
    isActive = true
    const outcome = await agentApi.getInitializationStatus()
    hasAsked.value = true
    statusError.value =
      outcome.kind === 'done' ? '' : messageOf(outcome, translate('agentWeixinPage.error.initStatusFailed'))
    if (outcome.kind !== 'done' || !isActive) return
    apply(outcome.data)
    if (state.value.initialized) finish(false)
    else if (state.value.status === 'initializing') waitForSetup()
    else if (state.value.can_initialize) await triggerInitialization()
  }

  /** For an endpoint that misses the agent. Where the two keep disagreeing, the pause keeps the requests few. */
  const refreshLater = debounce(() => void refreshInitializationFlow(), INIT_POLL_INTERVAL_MS)

  function stop() {
    isActive = false
    poller.stop()
    refreshLater.cancel()
  }
  onScopeDispose(stop)

  return {
    hasAsked,
    statusError,
    initialized: computed(() => state.value.initialized),
    isInitializing: computed(() => state.value.status === 'initializing'),
    initializationLoading,
    refreshInitializationFlow,
    refreshLater,
    stop,
  }
}
