/** The agent's chat, for features that hand it work or show what it knows. */
import { lazyComponent } from '@web/kit'

/**
 * Given as a loader and not exported directly, so a feature that imports only a helper from here,
 * such as formatPoints, does not pull in the whole chat view.
 */
export const AgentChatContent = lazyComponent(() => import('./view/AgentChatContent.vue'))
/**
 * Loaded in the same way, and apart from the chat, so a page can show the avatar without the
 * conversation's code. Exports below are ordinary ones: their modules are loaded together with
 * this index.
 */
export const AgentAvatar = lazyComponent(() => import('./avatar/AgentAvatar.vue'))
export { default as LineIcon } from './LineIcon.vue'
export { askAgentAboutMemos, openAgentChat, openAgentChatLink, openAgentWeixinSheet } from './openChat'
export { agentApi } from './protocol/agentApi'
export { type AgentSkill, BUILTIN_CRON_TASKS, VISIBLE_SKILLS } from './protocol/agentBuiltins'
export {
  AGENT_ERROR_INIT_IN_PROGRESS,
  AGENT_ERROR_INIT_REQUIRED,
  agentErrorCode,
  messageOf,
} from './protocol/agentErrors'
export { normalizeInitialization } from './protocol/agentOnboarding'
export {
  type AgentQuota,
  formatPoints,
  hasEntitlementQuota,
  normalizeAgentQuota,
  normalizeUsageQuota,
  type PeakNoticeDialog,
  peakNoticeDialog,
} from './protocol/agentQuota'
export { agentResponsesApi } from './protocol/agentResponsesApi'
export type { AgentInitialization } from './protocol/records'
export { useAgentChatStore } from './store/agentChatStore'
export {
  canonicalInsightId,
  clearFollowupReturn,
  contextInsightId,
  type FollowupReturn,
  onboardingEntrySource,
  readFollowupReturn,
  saveFollowupReturn,
} from './store/agentInsightFollowup'
export { useNarrowViewport } from './view/useNarrowViewport'
