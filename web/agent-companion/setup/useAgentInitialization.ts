import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import {
  agentApi,
  agentErrorCode,
  type AgentInitialization,
  normalizeInitialization,
  onboardingEntrySource,
} from '@web/agent'
import { createPoller, debounce } from '@web/services'

const INIT_POLL_INTERVAL_MS = 2500

interface Listeners {
  /** Gets the data of every answer: it may hold the points too. */
  onAnswer(data: unknown): void
  /** `isNew` when this screen has seen the setup end. */
  onInitialized(isNew: boolean): void
}

/** An insight that waits without a numeric id can't be named, and must not keep the agent from being set up. */
function entryBody() {
  try {
    return onboardingEntrySource()
  } catch {
    return { entry_source: 'agent_home' }
  }
}

/** Makes sure that the agent exists: asks, sets it up where needed, and waits until the service has done so. */
export function useAgentInitialization({ onAnswer, onInitialized }: Listeners) {
  const state = shallowRef<AgentInitialization>(normalizeInitialization(null))
  /** False until the first request has ended, well or badly. */
  const hasAsked = ref(false)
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

  async function triggerInitialization() {
    if (initializationLoading.value) return
    initializationLoading.value = true
    const outcome = await agentApi.initialize(entryBody())
    initializationLoading.value = false
    if (outcome.kind === 'done') {
      apply(outcome.data)
      if (state.value.initialized) finish(true)
      else waitForSetup()
    } else if (agentErrorCode(outcome) === 'agent_initialization_in_progress') {
      state.value = { ...state.value, status: 'initializing' }
      waitForSetup()
    }
  }

  async function refreshInitializationFlow() {
    isActive = true
    const outcome = await agentApi.getInitializationStatus()
    hasAsked.value = true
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
    initialized: computed(() => state.value.initialized),
    isInitializing: computed(() => state.value.status === 'initializing'),
    initializationLoading,
    refreshInitializationFlow,
    refreshLater,
    stop,
  }
}
