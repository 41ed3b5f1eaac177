/** What this device has shown the user of continuing an insight with the agent. */
import { asFlag, asTexts, storedValue, useRootStore } from '@web/store'

const MOST_EXPOSED = 200

const introSeen = () =>
  storedValue(`agent_insight_continue_intro_seen_${useRootStore().me?.id}`, asFlag(false))
export const shouldShowContinueIntro = (): boolean => !introSeen().read()
export const markContinueIntroSeen = (): void => introSeen().write(true)

/** True the first time for an insight. */
export function markContinueExposed(insightId: string): boolean {
  const exposed = storedValue(`agent_insight_continue_exposed_${useRootStore().me?.id}`, asTexts())
  const known = exposed.read()
  if (known.includes(insightId)) return false
  exposed.write([...known, insightId].slice(-MOST_EXPOSED))
  return true
}
