import type { AgentSkill } from '@web/agent'
import { useCopied } from '@web/kit'
import { translate } from '@web/shell/i18n'
import type { AgentPlay } from './playWallCategories'

const COPIED_MS = 1200

/** `copied` is the id of the one skill or play whose button says so now. */
export function usePromptCopy() {
  const { copied, copy } = useCopied<string>(COPIED_MS)
  return {
    copied,
    copyTrigger: ({ trigger_phrase, skill_id }: AgentSkill) =>
      copy(trigger_phrase, skill_id, { failure: translate('agentWeixinPage.skills.copyFailed') }),
    copyPlayPrompt: ({ prompt, id }: AgentPlay) =>
      copy(prompt, id, { failure: translate('agentWeixinPage.playWall.copyFailed') }),
  }
}
