import { ref } from 'vue'
import { agentApi } from '@web/agent'
import { eventTracker } from '@web/services'

/** Whether the agent is set up, as far as an intro needs to know. It never sets the agent up itself. */
export function useIntroStatus() {
  /** Null until a request has succeeded. */
  const isInitialized = ref<boolean | null>(null)
  const initializationLoading = ref(false)
  let landingViewTracked = false

  async function fetchInitialization() {
    initializationLoading.value = true
    const outcome = await agentApi.getInitializationStatus()
    isInitialized.value = outcome.kind === 'done' ? outcome.data?.initialized === true : null
    initializationLoading.value = false
    if (!landingViewTracked) eventTracker.track('agent_landing_view')
    landingViewTracked = true
  }

  return { isInitialized, initializationLoading, fetchInitialization }
}
