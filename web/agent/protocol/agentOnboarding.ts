/** The agent's name, and how its first conversation with a user begins. */
import { isText } from '@common/checks'
import { parsed, recordOf, textOf, trimmed } from './loose'
import type { AgentInitialization, AgentResponse } from './records'

export const DEFAULT_AGENT_NAME = 'Agent'

export const normalizeAgentName = (name: unknown): string => trimmed(name) || DEFAULT_AGENT_NAME

/** Whether the turn was written for the user, and not by them. */
export const isHiddenInput = ({ input_hidden, metadata }: AgentResponse): boolean =>
  [input_hidden, metadata?.input_hidden].some((flag) => flag === true || flag === 1 || flag === 'true')

export function normalizeInitialization(data: unknown): AgentInitialization {
  const given = recordOf(data)
  const count = Number(given.imported_memory_count)
  return {
    status: textOf(given.status) || null,
    initialized: Boolean(given.initialized),
    can_initialize: Boolean(given.can_initialize),
    user_md_imported: Boolean(given.user_md_imported),
    imported_memory_count: Number.isFinite(count) ? count : 0,
    initialized_at: textOf(given.initialized_at) || null,
  }
}

export interface OnboardingResult {
  state: string
  known: boolean
  showStarterPrompts: boolean
  conversationId: string
  responseId: string
  responseStatus: string
}

const WITH_GREETING = ['started', 'existing']
const WITHOUT_GREETING = ['control', 'excluded', 'disabled']

export const hasGreeting = ({ state }: OnboardingResult): boolean => WITH_GREETING.includes(state)

export function normalizeOnboardingResult(data: unknown): OnboardingResult {
  const given = recordOf(data)
  const response = recordOf(given.response)
  const state = textOf(given.state)
  return {
    state,
    known: [...WITH_GREETING, ...WITHOUT_GREETING].includes(state),
    showStarterPrompts: given.show_starter_prompts === true,
    conversationId: textOf(recordOf(response.conversation).id ?? given.conversation_id),
    responseId: textOf(response.id ?? given.response_id),
    responseStatus: textOf(response.status),
  }
}

/** A greeting does not take the place of what the user has begun meanwhile. */
export const shouldApplyOnboarding = (
  result: OnboardingResult | null,
  { superseded = false, userSpoke = false },
): boolean => !!result?.known && !superseded && !(userSpoke && hasGreeting(result))

/** The name that the agent has just given itself; empty for any other result, and for one from the history. */
export function agentNameFromToolOutput(tool: string, output: unknown, isReplay = false): string {
  if (isReplay || tool !== 'agent_set_name') return ''
  const { success, agent_name } = recordOf(parsed(output))
  return success === true && isText(agent_name) ? agent_name.trim() : ''
}
