import type { HelpSubject } from '@common/service/support'

/** Its texts stand below `guide.sections.NAME`: title and content, and those of its steps and its link. */
export interface GuideSection {
  name: string
  hasSteps?: boolean
  link?: { subject: HelpSubject; sitePath?: string }
}

const api: GuideSection = { name: 'api', link: { subject: 'webhook', sitePath: '/advance/extension/' } }

export const SECTIONS_OF_TABS: Record<'tab1' | 'tab2', readonly GuideSection[]> = {
  tab1: [
    { name: 'lockScreen', hasSteps: true },
    { name: 'homeScreen', hasSteps: true },
    { name: 'atStart' },
    { name: 'share' },
    api,
  ],
  tab2: [
    { name: 'androidHomeScreen', hasSteps: true },
    { name: 'floating', hasSteps: true },
    { name: 'controlCentre', hasSteps: true },
    { name: 'androidAtStart' },
    { name: 'share' },
    api,
  ],
}

export const FURTHER_SECTIONS: readonly GuideSection[] = [
  { name: 'tags', link: { subject: 'tags' } },
  { name: 'review', link: { subject: 'review' } },
  { name: 'related', link: { subject: 'review', sitePath: '/ai/zivo.html' } },
  { name: 'more' },
]
