/** Which entries a card's menu shows, in their groups. */
import { isLocalSlug, type MemoRecord } from '@web/data'
import { isOffered, type OfferedAction } from './offeredActions'

/** What the card does by itself. */
export type OwnAction =
  | 'edit'
  | 'copy'
  | 'pin'
  | 'unpin'
  | 'copy-link'
  | 'delete'
  | 'restore'
  | 'force-delete'
  | 'mark-as-related'
  | 'mark-as-not-related'

export type MenuAction = OwnAction | OfferedAction

export interface MenuEntry {
  /** Below "components.Memo". */
  text: string
  icon: string
  isDanger?: boolean
  tracked?: string
}

export const menuEntries: Record<MenuAction, MenuEntry> = {
  share: { text: 'grid.share', icon: 'share', tracked: 'memo_share' },
  edit: { text: 'edit', icon: 'edit', tracked: 'memo_edit' },
  copy: { text: 'copy', icon: 'copy', tracked: 'memo_copy' },
  'open-new-window': { text: 'openNewWindow', icon: 'open-in-window' },
  pin: { text: 'pin', icon: 'pin', tracked: 'memo_pin' },
  unpin: { text: 'unpin', icon: 'pin', tracked: 'memo_pin' },
  'join-float': { text: 'joinFloat', icon: 'basket', tracked: 'memo_float_add' },
  'show-memo-insight': { text: 'insight', icon: 'insight' },
  'show-recommend': { text: 'related', icon: 'related', tracked: 'memo_related_view' },
  'copy-link': { text: 'copy_link', icon: 'icon-link', tracked: 'memo_link' },
  'add-linked-memo': { text: 'add_linked_memo', icon: 'annotate', tracked: 'memo_comment' },
  'open-history': { text: 'history', icon: 'history', tracked: 'memo_history' },
  // The deletion itself is counted.
  delete: { text: 'delete', icon: 'delete', isDanger: true },
  restore: { text: 'restore', icon: 'retry' },
  'force-delete': { text: 'forceDelete', icon: 'delete', isDanger: true },
  'mark-as-not-related': { text: 'markAsUnrelated', icon: 'xmark' },
  'mark-as-related': { text: 'markAsRelated', icon: 'icon-link' },
}

export interface MenuPlace {
  isInBin: boolean
  isRecommended: boolean
  hasDelete: boolean
  isDesktop: boolean
  hasAi: boolean
  hasRelated: boolean
}

/** The groups of a menu from top to bottom. "date" opens a panel, "more" that and the memo's history. */
export function menuGroups(memo: MemoRecord, place: MenuPlace): (MenuAction | 'date' | 'more')[][] {
  if (place.isInBin) return [['restore', 'force-delete']]
  const isKnown = !isLocalSlug(memo.slug)
  const when = <Action extends string>(isShown: boolean, action: Action) => (isShown ? [action] : [])
  const offered = (action: OfferedAction, isShown = true) => when(isShown && isOffered(action), action)

  const first: MenuAction[] = [...offered('share'), 'edit', 'copy']
  const last = when(place.hasDelete, 'delete' as const)
  if (place.isRecommended)
    return [
      first,
      [...offered('join-float', isKnown), 'copy-link', 'mark-as-not-related', 'mark-as-related'],
      last,
    ]
  return [
    first,
    [
      ...offered('open-new-window', place.isDesktop && isKnown),
      memo.pin ? 'unpin' : 'pin',
      ...offered('join-float', isKnown),
      ...offered('show-memo-insight', place.hasAi),
      ...offered('show-recommend', place.hasRelated),
      'copy-link',
      ...offered('add-linked-memo'),
      isOffered('open-history') ? 'more' : 'date',
      ...last,
    ],
  ]
}
