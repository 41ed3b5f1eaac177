/**
 * The gate before every AI feature: first the user's switch, then their consent, then the feature.
 *
 *     sheets: { insight: { load: …, mayOpen: passAiGate } }
 *     if (!(await passAiGate('shortcut'))) return
 */
export { ensureAiAgreement, ensureUserSettings } from './aiAgreement'
export {
  guardAiDisabledEntry,
  handleAiDisabledApiError,
  refreshAiMasterOnForeground,
  resetAiDisabledPopupSession,
} from './aiDisabledGuard'
export { passAiGate, passAiSwitch } from './aiGate'
export { isAiEnabled, reloadAiEnabled, setAiMasterSwitch } from './aiMasterSwitch'
