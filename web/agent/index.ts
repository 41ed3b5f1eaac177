/** The agent's chat, for features that hand it work or show what it knows. */
import { lazyComponent } from '@web/kit'

export const AgentChatContent = lazyComponent(() => import('./view/AgentChatContent.vue'))
export const AgentAvatar = lazyComponent(() => import('./avatar/AgentAvatar.vue'))
export { askAgentAboutMemos, type ChatWish, openAgentChat, openAgentChatLink } from './openChat'

export { agentApi } from './protocol/agentApi'
export {
  type AgentSkill,
  BUILTIN_CRON_TASKS,
  BUILTIN_SKILLS,
  type BuiltinCronTask,
} from './protocol/agentBuiltins'
export { agentErrorCode } from './protocol/agentErrors'
export { DEFAULT_AGENT_NAME, normalizeAgentName, normalizeInitialization } from './protocol/agentOnboarding'
export * from './protocol/agentQuota'
export { agentResponsesApi } from './protocol/agentResponsesApi'
export type * from './protocol/records'
export { useAgentChatStore } from './store/agentChatStore'
export * from './store/agentInsightFollowup'
export type { InsightContinuation } from './store/insights'
