/** The entries of a card's menu. */
import { isLocalSlug, type MemoRecord } from '@web/data'
import { host } from '@web/services'
import { type MenuEntry, menuEntriesOf } from '@web/shell/features'
import { useRootStore } from '@web/store'
import type { MemoCardProps } from './memoCard'

declare module '@web/shell/features' {
  interface Menus {
    /**
     * What can be done with a memo. The order says where an entry stands, a line parts the hundreds:
     * share 10, edit 20, copy 30; own window 110, pin 120, floating 130, insight 140, related memos 150,
     * copy link 160, annotate 170, more 180, delete 190.
     */
    memo: MemoRecord
    /** Behind "more", above the date: history 10. */
    memoMore: MemoRecord
    /** Of a memo that is proposed as related to another, in place of "memo": share 10, floating 130. */
    memoRecommended: MemoRecord
    /** Shown beside the menu's button while the pointer is on the card. */
    memoShortcuts: MemoRecord
  }
}

/** What the card does by itself. */
export type MenuAction =
  | 'edit'
  | 'copy'
  | 'pin'
  | 'unpin'
  | 'copy-link'
  | 'delete'
  | 'restore'
  | 'force-delete'
  | 'open-memo'
  | 'mark-as-related'
  | 'mark-as-not-related'

export interface CardMenuEntry extends MenuEntry<MemoRecord> {
  order: number
  isDanger?: boolean
  /** It opens further entries: those of "memoMore", and the date. */
  hasSubmenu?: boolean
}

/** On a narrow page of a browser, the view of one memo keeps its menu short. */
const hasMore = ({ menuThreadHidden }: MemoCardProps, { slug }: MemoRecord): boolean =>
  !menuThreadHidden || !useRootStore().is_mobile || (host.kind === 'desktop' && !isLocalSlug(slug))

/** The groups of the menu, from top to bottom. */
export function cardMenu(
  memo: MemoRecord,
  card: MemoCardProps,
  choose: (action: MenuAction) => void,
): CardMenuEntry[][] {
  const entry = (order: number, text: string, icon: string, action: MenuAction): CardMenuEntry => ({
    order,
    text: `components.Memo.${text}`,
    icon,
    isDanger: /delete/.test(action),
    run: () => choose(action),
  })
  if (card.isInPinWindow)
    return [
      [
        entry(0, 'edit', 'edit', 'edit'),
        entry(0, 'copy', 'copyMemo', 'copy'),
        entry(0, 'open', 'open-in-window', 'open-memo'),
      ],
    ]
  if (card.isRecycled)
    return [[entry(0, 'restore', 'history', 'restore'), entry(0, 'forceDelete', 'delete', 'force-delete')]]

  const entries: CardMenuEntry[] = [
    entry(20, 'edit', 'edit', 'edit'),
    entry(30, 'copy', 'copyMemo', 'copy'),
    entry(160, 'copy_link', 'icon-link', 'copy-link'),
    ...menuEntriesOf(card.isRecommended ? 'memoRecommended' : 'memo', memo).map((offered) => ({
      order: 0,
      ...offered,
    })),
  ]
  if (card.isRecommended)
    entries.push(
      entry(170, 'markAsUnrelated', 'xmark', 'mark-as-not-related'),
      entry(171, 'markAsRelated', 'related', 'mark-as-related'),
    )
  else {
    entries.push(memo.pin ? entry(120, 'unpin', 'pin', 'unpin') : entry(120, 'pin', 'pin', 'pin'))
    // A card of one line shows little of its memo.
    if (card.isSort) entries.push(entry(155, 'thread', 'expand', 'open-memo'))
    if (hasMore(card, memo))
      entries.push({ order: 180, text: 'components.Memo.more', icon: 'more', hasSubmenu: true, run() {} })
  }
  if (!card.menuDeleteHidden)
    entries.push(entry(card.isRecommended ? 200 : 190, 'delete', 'delete', 'delete'))

  const groups: CardMenuEntry[][] = []
  for (const next of entries.sort((a, b) => a.order - b.order))
    (groups[Math.floor(next.order / 100)] ??= []).push(next)
  return groups
}
