import { useRootStore } from '@web/store'
import { ensureAiAgreement, ensureUserSettings } from './aiAgreement'
import { guardAiDisabledEntry, type AiEntry } from './aiDisabledGuard'

// Function declarations, because each `feature.ts` names them while the modules are still being gathered.

/** For what sends nothing to a model, a history for instance: the switch alone. */
export function passAiSwitch(entry?: AiEntry): boolean {
  return !guardAiDisabledEntry(entry)
}

/** Whether an AI feature may begin. It answers at once where nothing is left to ask. */
export function passAiGate(entry?: AiEntry): boolean | Promise<boolean> {
  if (!passAiSwitch(entry)) return false
  return useRootStore().aiAgreementConfirmed || askConsent(entry)
}

async function askConsent(entry?: AiEntry): Promise<boolean> {
  // A page that has only just started learns here that the switch is off.
  await ensureUserSettings()
  return passAiSwitch(entry) && ensureAiAgreement()
}
