/*
 * Pairs each tab's value with its label, translated anew at every call of skillTabs.
 */
import { translate } from '@web/shell/i18n'

export type SkillTab = 'skills' | 'playWall'

export const skillTabs = (): { value: SkillTab; label: string }[] => [
  { value: 'skills', label: translate('agentWeixinPage.skills.tab') },
  { value: 'playWall', label: translate('agentWeixinPage.playWall.tab') },
]
