/*
 * Lists the sections of the guide as plain data: two tabs and a further list that belongs to
 * neither. A section carries no text of its own, only the name under which its texts are found,
 * the names of its pictures and perhaps a link. Since pictures are typed by `SketchName`, a name
 * without a drawing fails the type check.
 */
import type { HelpSubject } from '@common/service/support'
import type { SketchName } from './sketches'

/** Its texts stand below `guide.sections.NAME`: title and content, and those of its steps and its link. */
export interface GuideSection {
  /**
   * Part of the translation key, so renaming a section means renaming its texts too.
   */
  name: string
  sketches?: readonly SketchName[]
  hasSteps?: boolean
  /** They follow the steps. */
  stepSketches?: readonly SketchName[]
  link?: { subject: HelpSubject; sitePath?: string }
}

/**
 * One object stands in both tabs, so a change here shows in both.
 */
const api: GuideSection = {
  name: 'api',
  sketches: ['api'],
  link: { subject: 'webhook', sitePath: '/advance/extension/' },
}

/**
 * Both tabs have a "share" section: the equal name gives them the same texts, while their pictures
 * differ.
 */
export const SECTIONS_OF_TABS: Record<'tab1' | 'tab2', readonly GuideSection[]> = {
  tab1: [
    { name: 'lockScreen', hasSteps: true, sketches: ['lockScreen', 'lockScreenChoices', 'lockScreenWidget'] },
    {
      name: 'homeScreen',
      hasSteps: true,
      sketches: ['homeScreen', 'homeScreenChoices', 'homeScreenWidget', 'editor'],
    },
    { name: 'atStart', sketches: ['setting'] },
    { name: 'share', sketches: ['selection', 'shareSheet', 'editor', 'memos'] },
    api,
  ],
  tab2: [
    {
      name: 'androidHomeScreen',
      hasSteps: true,
      sketches: ['setting', 'homeScreenChoices', 'homeScreenWidget'],
    },
    { name: 'floating', hasSteps: true, sketches: ['floating'], stepSketches: ['setting', 'sidebar'] },
    { name: 'controlCentre', hasSteps: true, sketches: ['controlCentreChoices', 'controlCentre'] },
    { name: 'androidAtStart', sketches: ['setting'] },
    { name: 'share', sketches: ['shareSheet'] },
    api,
  ],
}

/**
 * "more" has neither pictures nor a link, so a view must cope with both missing.
 */
export const FURTHER_SECTIONS: readonly GuideSection[] = [
  { name: 'tags', sketches: ['memos', 'tagTree'], link: { subject: 'tags' } },
  { name: 'review', sketches: ['setting', 'reviewNotice', 'review'], link: { subject: 'review' } },
  {
    name: 'related',
    sketches: ['memos', 'memoMenu', 'related'],
    link: { subject: 'review', sitePath: '/ai/zivo.html' },
  },
  { name: 'more' },
]
