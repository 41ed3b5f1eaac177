/**
 * The items that say where the user is: home, the parts of a tag path, filters. When they don't fit into one line,
 * those in the middle fold into one.
 */
export const BreadcrumbItemType = {
  HOME_ICON: 'home-icon',
  HOME_LABEL: 'home-label',
  PAGE: 'page',
  TAG: 'tag',
  FILTER: 'filter',
  /** Stands for those folded away. */
  ELLIPSIS: 'ellipsis',
} as const

/** One line of an item's menu. */
export interface BreadcrumbMenuEntry {
  /** An entry without one is a line between others. */
  title: string
  /** The present choice of a submenu. */
  subtitle?: string
  /** The name of an icon. */
  icon?: string
  children?: readonly BreadcrumbMenuEntry[]
  isDanger?: boolean
  /** In a submenu: this is the present choice. */
  isChosen?: boolean
  run?: () => unknown
}

export interface BreadcrumbItem {
  type: (typeof BreadcrumbItemType)[keyof typeof BreadcrumbItemType]
  title: string
  /** An item with entries carries a menu where it stands last. */
  children?: readonly BreadcrumbMenuEntry[]
  /** The tag path that it leads to. */
  fullTag?: string
  /** The icon that the user gave the tag. */
  emoji?: string
}

const isBreadcrumbHomeItem = ({ type }: BreadcrumbItem): boolean =>
  type === BreadcrumbItemType.HOME_ICON || type === BreadcrumbItemType.HOME_LABEL

export const buildTagBreadcrumbItems = (
  parts: readonly string[],
  menuOf: (fullTag: string) => readonly BreadcrumbMenuEntry[],
): BreadcrumbItem[] =>
  parts.map((title, index) => {
    const fullTag = parts.slice(0, index + 1).join('/')
    return { type: BreadcrumbItemType.TAG, title, fullTag, children: menuOf(fullTag) }
  })

/** The parts of a tag path. A "/" that it begins with belongs to the first one. */
export function tagParts(path: string | null | undefined): string[] {
  const [first = '', ...rest] = (path ?? '').split('/')
  if (first || !rest.length) return first ? [first, ...rest] : []
  return [`/${rest[0]}`, ...rest.slice(1)]
}

/** Folding is all or nothing. `lastOnly` leaves nothing but the last item, for narrow places. */
export function foldBreadcrumbItems(items: readonly BreadcrumbItem[], lastOnly = false) {
  if (items.length <= 2 && !lastOnly) return { displayItems: items, hiddenItems: [] }
  const last = items.slice(-1)
  const ellipsis: BreadcrumbItem = { type: BreadcrumbItemType.ELLIPSIS, title: '...' }
  return {
    displayItems: lastOnly ? last : [items[0]!, ellipsis, ...last],
    hiddenItems: items.slice(1, -1),
  }
}

const WRAPPED_PX = 10

/** Whether some of the drawn items stand below others. */
export function hasBreadcrumbOverflow(elements: readonly Element[], threshold = WRAPPED_PX): boolean {
  if (elements.length <= 2) return false
  const tops = elements.map((element) => element.getBoundingClientRect().top)
  return Math.max(...tops) - Math.min(...tops) > threshold
}

const WIDEST_ITEM = 240
const WIDTH_OF_TWO = 280
const WIDTH_AROUND_ELLIPSIS = 236
const NARROWEST_ITEM = 40
const GAP = 10
/** The last item says most. */
const LAST_ITEM_SHARE = 1.2
/** What the button takes that brings the sidebar back. */
const SIDEBAR_BUTTON = 36
const VERY_NARROW_WINDOW = 440

interface Room {
  displayItems: readonly BreadcrumbItem[]
  /** px; 0 until it was measured. */
  containerWidth: number
  index: number
  maxItemWidth?: number
  windowWidth?: number
  sidebarCollapsed?: boolean
}

/** How wide an item may be, in px. */
export function computeBreadcrumbItemMaxWidth({
  displayItems,
  containerWidth,
  index,
  maxItemWidth = WIDEST_ITEM,
  windowWidth = window.innerWidth,
  sidebarCollapsed = false,
}: Room): number {
  const taken = sidebarCollapsed ? SIDEBAR_BUTTON : 0
  const atLeast = (width: number) => Math.max(NARROWEST_ITEM, width)
  if (displayItems.length === 2)
    return windowWidth < VERY_NARROW_WINDOW ? NARROWEST_ITEM : atLeast(WIDTH_OF_TWO - taken)
  const isEllipsis = (item?: BreadcrumbItem) => item?.type === BreadcrumbItemType.ELLIPSIS
  if (displayItems.length === 3 && isEllipsis(displayItems[1])) return atLeast(WIDTH_AROUND_ELLIPSIS - taken)

  const named = displayItems.filter((item) => !isEllipsis(item) && !isBreadcrumbHomeItem(item)).length || 1
  const available = containerWidth - (named - 1) * GAP
  const share = atLeast(Math.min(available / named, maxItemWidth))
  const isLast = index === displayItems.length - 1
  return atLeast(Math.floor(isLast ? Math.min(share * LAST_ITEM_SHARE, maxItemWidth) : share) - taken)
}
