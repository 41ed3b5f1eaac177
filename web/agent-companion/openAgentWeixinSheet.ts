import { passAiGate } from '@web/shell/ai'
import type { Sheets } from '@web/shell/features'
import { openSheet } from '@web/shell/sheets'

/** Opens the agent's sheet behind the AI gate. One that is open takes the new props. */
export async function openAgentWeixinSheet(props: Sheets['agent_weixin'] = {}): Promise<void> {
  if (await passAiGate('deeplink')) openSheet('agent_weixin', props, { forceOpen: true })
}
