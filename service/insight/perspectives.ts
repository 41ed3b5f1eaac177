/** The built-in perspectives. Each chooses, by a simple rule, the memos that its report quotes. */
import type texts from '@common/texts/insightService'
import { CUES, groupsOf, topTagsOf, type ReadMemo } from './reading'

/** Gets the memos of the scope, oldest first, and answers the most telling first. */
export type Choose = (memos: readonly ReadMemo[]) => ReadMemo[]

/**
 * The key selects the heading and the closing question from the texts, and choose the memos to
 * quote. writeReport takes the first six different ones; if choose answers none, it quotes the
 * newest memos instead, so an empty answer is allowed.
 */
export interface Perspective {
  /** Stored with scopes and insights: never change one. */
  id: number
  key: keyof typeof texts.texts.perspectives
  category: keyof typeof CATEGORY_IDS
  icon: string
  color_key: string
  isFeatured?: boolean
  isNew?: boolean
  choose: Choose
}

export const CATEGORY_IDS = { review: 1, self: 2, thinking: 3 }

/**
 * Memos come in oldest first, so the reversal puts the newest match in front. A cue must not have
 * the "g" flag: test would then go on from where the last match ended, and miss memos.
 */
export const matching =
  (cue: RegExp): Choose =>
  (memos) =>
    memos.filter(({ text }) => cue.test(text)).reverse()

/**
 * Groups keep the order of the memos, so the last of each is its newest. A memo that is the latest
 * under both "garden" and "family" comes twice, and writeReport drops the repeat.
 */
const latestOfEachTag: Choose = (memos) => groupsOf(memos, topTagsOf).map(([, group]) => group.at(-1)!)
/**
 * A tag with a single memo is left out, as its first and latest would be the same. Three tags with
 * separate pairs already fill the six quotes.
 */
const firstAndLatest: Choose = (memos) =>
  groupsOf(memos, topTagsOf).flatMap(([, group]) => (group.length > 1 ? [group[0]!, group.at(-1)!] : []))
/**
 * Quotes the earliest memo of each day. Days with equally many memos stay in date order, because
 * the sort is stable.
 */
const ofBusiestDays: Choose = (memos) => groupsOf(memos, ({ day }) => [day]).map(([, group]) => group[0]!)
/**
 * Parents and children don't add up: "garden" with "garden/roses" is one top tag, "garden" with
 * "family" are two.
 */
const withSeveralTags: Choose = (memos) => memos.filter((memo) => topTagsOf(memo).length > 1).reverse()
/**
 * Sorts a copy, since writeReport still needs the memos by age afterwards, for the first and last
 * day. Equally long ones stay oldest first.
 */
const longest: Choose = (memos) => memos.toSorted((a, b) => b.text.length - a.text.length)

// prettier-ignore
export const PERSPECTIVES: readonly Perspective[] = [
  { id: 1, key: 'overview', category: 'review', icon: 'icon_01', color_key: 'theme_green', isFeatured: true, choose: latestOfEachTag },
  { id: 2, key: 'growth', category: 'review', icon: 'icon_02', color_key: 'gradient_08', isFeatured: true, choose: firstAndLatest },
  { id: 3, key: 'looseEnds', category: 'review', icon: 'icon_03', color_key: 'gradient_02', isFeatured: true, choose: matching(CUES.goals) },
  { id: 4, key: 'rhythm', category: 'review', icon: 'icon_04', color_key: 'gradient_07', choose: ofBusiestDays },
  { id: 5, key: 'values', category: 'self', icon: 'icon_05', color_key: 'gradient_09', isFeatured: true, choose: matching(CUES.values) },
  { id: 6, key: 'emotions', category: 'self', icon: 'icon_04', color_key: 'gradient_01', isFeatured: true, choose: matching(CUES.emotions) },
  { id: 7, key: 'gratitude', category: 'self', icon: 'icon_01', color_key: 'gradient_03', choose: matching(CUES.gratitude) },
  { id: 8, key: 'people', category: 'self', icon: 'icon_06', color_key: 'gradient_11', choose: matching(CUES.relationships) },
  { id: 9, key: 'questions', category: 'thinking', icon: 'icon_03', color_key: 'theme_blue', choose: matching(/[?？](?!\w)/) },
  { id: 10, key: 'connections', category: 'thinking', icon: 'icon_06', color_key: 'gradient_10', isFeatured: true, isNew: true, choose: withSeveralTags },
  { id: 11, key: 'depth', category: 'thinking', icon: 'icon_05', color_key: 'gradient_12', choose: longest },
  { id: 12, key: 'forgotten', category: 'thinking', icon: 'icon_02', color_key: 'gradient_05', choose: (memos) => [...memos] },
]
