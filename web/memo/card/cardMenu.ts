/** The entries of a card's menu. */
import type { MemoRecord } from '@web/data'
import { type MenuEntry, menuEntriesOf } from '@web/shell/features'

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
    /** Seldom wanted less than the menu itself: shown beside its button while the pointer is on the card. */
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
  /** A panel or further entries in place of something that is done at once. */
  opens?: 'date' | 'more'
}

export interface CardMenuPlace {
  isInBin: boolean
  /** Among the memos proposed as related to another. */
  isRecommended: boolean
  hasDelete: boolean
  isInPinWindow?: boolean
}

/** The groups of the menu, from top to bottom. */
export function cardMenu(
  memo: MemoRecord,
  { isInBin, isRecommended, hasDelete, isInPinWindow }: CardMenuPlace,
  choose: (action: MenuAction) => void,
): CardMenuEntry[][] {
  const entry = (order: number, text: string, icon: string, action: MenuAction): CardMenuEntry => ({
    order,
    text: `components.Memo.${text}`,
    icon,
    isDanger: /delete/.test(action),
    run: () => choose(action),
  })
  const opening = (opens: 'date' | 'more', text: string, icon: string): CardMenuEntry => ({
    order: 180,
    text: `components.Memo.${text}`,
    icon,
    opens,
    run: () => undefined,
  })
  if (isInPinWindow)
    return [
      [
        entry(0, 'edit', 'edit', 'edit'),
        entry(0, 'copy', 'copyMemo', 'copy'),
        entry(0, 'open', 'open-in-window', 'open-memo'),
      ],
    ]
  if (isInBin)
    return [[entry(0, 'restore', 'history', 'restore'), entry(0, 'forceDelete', 'delete', 'force-delete')]]

  const entries: CardMenuEntry[] = [
    entry(20, 'edit', 'edit', 'edit'),
    entry(30, 'copy', 'copyMemo', 'copy'),
    entry(160, 'copy_link', 'icon-link', 'copy-link'),
    ...menuEntriesOf(isRecommended ? 'memoRecommended' : 'memo', memo).map((offered) => ({
      order: 0,
      ...offered,
    })),
  ]
  if (isRecommended)
    entries.push(
      entry(170, 'markAsUnrelated', 'xmark', 'mark-as-not-related'),
      entry(171, 'markAsRelated', 'related', 'mark-as-related'),
    )
  else
    entries.push(
      memo.pin ? entry(120, 'unpin', 'pin', 'unpin') : entry(120, 'pin', 'pin', 'pin'),
      menuEntriesOf('memoMore', memo).length
        ? opening('more', 'more', 'more')
        : opening('date', 'edit_date', 'calendar'),
    )
  if (hasDelete) entries.push(entry(isRecommended ? 200 : 190, 'delete', 'delete', 'delete'))

  const groups: CardMenuEntry[][] = []
  for (const next of entries.sort((a, b) => a.order - b.order))
    (groups[Math.floor(next.order / 100)] ??= []).push(next)
  return groups
}
