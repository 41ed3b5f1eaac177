import { eventTracker } from '@web/services'
import type { HelpPrompt } from './helpContent'

/** Sent at once: the user is about to leave for the chat. */
export const trackCopy = ({ label, sectionId }: HelpPrompt, source: 'card' | 'lucky'): void =>
  eventTracker.track('agent_help_prompt_copy', { prompt: label, section_id: sectionId, source }, true)
