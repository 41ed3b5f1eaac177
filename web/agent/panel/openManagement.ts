import { passAiGate } from '@web/shell/ai'
import { openSheet } from '@web/shell/sheets'

/** Shows the agent's skills, tasks and settings. */
export async function openManagement(): Promise<void> {
  if (await passAiGate('shortcut')) openSheet('agent_weixin', {}, { forceOpen: true })
}
