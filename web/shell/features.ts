/**
 * How a feature joins the client. Each feature folder has one `feature.ts` whose default export says
 * what it brings; the page start finds these files by their name. The shell never names a feature.
 *
 *     export default defineFeature({
 *       // The column on the left, and what fills the main column while "recycle" is chosen.
 *       places: { 'home.sidebar': { load: () => import('./Sidebar.vue') } },
 *       mainViews: { recycle: () => import('./RecycleBin.vue') },
 *
 *       // Everything that opens over the page, a drawing or a map too: `openSheet('tag_sort')`.
 *       sheets: { tag_sort: { load: () => import('./TagSortSheet.vue') } },
 *
 *       // An entry in the menu of another feature.
 *       menuEntries: { user: [{ text: 'settings.title', icon: 'setting', run: () => openSheet('settings') }] },
 *
 *       hotkeys: { agent: toggleAgent },
 *       links: { agent_chat: openAgentLink },
 *     })
 *
 * `feature.ts` is part of every first page, so views are named by how they are loaded. Those of the first
 * view (sidebar, main column) load together with the home page, the others when they are needed.
 *
 * What the home page does for its features stands in `@web/shell/home`: showing the memos of a filter,
 * opening a memo, the sidebar's drawer, and `HomeHeader`, the top line of every main view.
 * Sheets open by `@web/shell/sheets`, links by `@web/shell/links`.
 */
import type { Component } from 'vue'
import type { RouteRecordRaw } from 'vue-router'
import type { MainEnvelopes } from '@common/host/messages'
import type { HotkeyAction } from '@common/hotkeys'
import type { AppLink, LinkKind } from './links/appLink'
import type { SettingsPane } from './settingsPanes'
import type { Sheets, SheetType } from './sheets/sheetTypes'

export type LoadView = () => Promise<{ default: Component }>

/** A place in the frame that features fill, with the props that it hands them. */
export interface Places {
  /**
   * Beside the main column ("rail"), in a drawer over a narrow window, or sliding in at the left edge while
   * the rail is hidden ("floating"). Each has an instance of its own.
   */
  'home.sidebar': { placement: SidebarPlacement }
  /** A strip above the columns. */
  'home.top': object
  /** Items of the menu in the window's header on macOS. */
  'home.window-menu': { close: () => void }
  /** Below the view of one memo. */
  'memo.end': { slug: string }
  /** At the right end of the main column's top line: the search box. */
  'home.header': object
  /** The right column. */
  'home.aside': object
  /** Over the home page, from its first moment of rest on: what has no other place. */
  'home.overlay': object
  /** In the main window of a signed-in user. It shows while the page is locked, when nothing else is drawn. */
  'page.lock': { isShown: boolean }
}

export type PlaceName = keyof Places
export type SidebarPlacement = 'rail' | 'drawer' | 'floating'

export interface PlacedView {
  load: LoadView
  /** Asked once, when the place is drawn: a view that is not for this kind of page is never loaded. */
  isWanted?: () => boolean
  /** Several may share a place; a lower order stands first. */
  order?: number
}

export interface SheetDefinition {
  /**
   * A component with the prop `show`, the props of its type in `Sheets`, `zIndex`, and the events "close" and
   * "closed": those of the kit's `Sheet`, handed on.
   */
  load: LoadView
  /**
   * Asked for again while it is open, it takes the new props and comes to the front. Other sheets close then,
   * so that a key or a button opens and closes them.
   */
  staysOpen?: boolean
  /** Whether it may open now. It tells the user why not. */
  mayOpen?: () => boolean | Promise<boolean>
}

/**
 * Menus that take entries of other features, with what an entry is told when it is chosen. Their owners add
 * them by declaration merging, and draw what `menuEntriesOf` answers.
 */
export interface Menus {
  /** Below the user's name. */
  user: void
  /** Rows of the settings' "Labs" that lead to a tool. They show no icon, and close the settings. */
  labs: void
}

export interface MenuCard {
  isReview?: boolean
}

export interface MenuEntry<Subject = void> {
  /** Key of the text. */
  text: string
  icon: string
  /** A lower order stands first. */
  order?: number
  isShown?: (subject: Subject) => boolean
  /** The menus of a memo also tell which card it stands on. */
  run: (subject: Subject, card?: MenuCard) => unknown
  /** The user's menu has three groups; "main" is the one in the middle, and the default. */
  group?: 'first' | 'main' | 'last'
  /** In the user's menu: a second line, and a red number while it is above 0. */
  subtitle?: () => string | undefined
  badge?: () => number
}

/** A row of the sidebar below "all memos". The user can put it away into the group "more". */
export interface SidebarRow {
  /** Key of the text. */
  text: string
  icon: string
  /** A lower order stands first. */
  order: number
  /** The row is marked while this is the root store's `selected_source`. */
  source?: string
  isShown?: () => boolean
  /** Drawn right after the text, for as long as the row is available: a dot, the label "NEW". */
  mark?: LoadView
  /** Stand in the row's own menu, over the entry that hides it. */
  menu?: MenuEntry[]
  run: () => unknown
}

/** A text that the user has begun. */
export interface DraftKind {
  /** Key of the text that says so before signing out loses it, where a general one won't do. */
  warning?: string
  /** Leads to the text that is kept under the key: in its editor, with the caret in it. */
  resume: (key: string) => unknown
}

export type HostMessageHandlers = {
  [Type in keyof MainEnvelopes]?: (data: MainEnvelopes[Type] | undefined) => unknown
}

export interface Feature {
  routes?: RouteRecordRaw[]
  places?: { [Name in PlaceName]?: PlacedView }
  /**
   * What the main column shows while a source is chosen (`selected_source` of the root store, `source` in the address).
   * "memos" is the list, which stands in for every source without a view of its own.
   */
  mainViews?: Record<string, LoadView>
  /** Each type is declared, with its props, in `Sheets`. */
  sheets?: { [Type in SheetType]?: SheetDefinition }
  menuEntries?: { [Name in keyof Menus]?: MenuEntry<Menus[Name]>[] }
  /** By the key under which the store remembers that a row is hidden. */
  sidebarRows?: Record<string, SidebarRow>
  /** By the key of their tab. Several features may fill one tab. */
  settingsPanes?: Record<string, SettingsPane>
  /**
   * What the home page does when the keys of an action are pressed. Never while text is being composed or the
   * app is locked. "edit" and "search" arrive as the events "editFocus" and "searchMemo".
   */
  hotkeys?: { [Action in HotkeyAction]?: () => unknown }
  /** What links of a kind do. They come from other programs and from the service's notices. */
  links?: { [Kind in LinkKind]?: (link: AppLink) => unknown }
  /** By the beginning of the keys under which they are stored. */
  drafts?: Record<string, DraftKind>
  /** What the main window does with messages of the host, by their type. */
  hostMessages?: HostMessageHandlers
  /** Runs once, after the store and before the first component. */
  start?: () => void
}

export type { AppLink, LinkKind, Sheets, SheetType }

// A function declaration, because features import this file while it is still gathering them.
export function defineFeature(feature: Feature): Feature {
  return feature
}

const found = import.meta.glob<Feature>('../*/feature.ts', { eager: true, import: 'default' })

export const features: readonly Feature[] = Object.values(found)

const byOrder = (a: { order?: number }, b: { order?: number }) => (a.order ?? 0) - (b.order ?? 0)

export const viewsAt = (place: PlaceName): LoadView[] =>
  features
    .flatMap((feature) => feature.places?.[place] ?? [])
    .filter(({ isWanted }) => isWanted?.() ?? true)
    .sort(byOrder)
    .map(({ load }) => load)

const LIST = 'memos'
/** By its own name alone: an address may name anything. */
const viewNamed = (source: string) =>
  features.flatMap(({ mainViews = {} }) => (Object.hasOwn(mainViews, source) ? mainViews[source]! : []))[0]

/** Whether a feature brings a view for the source. */
export const hasMainView = (source: string): boolean => source !== LIST && viewNamed(source) !== undefined

export const mainViewFor = (source: string | null): LoadView | undefined =>
  viewNamed(source ?? LIST) ?? viewNamed(LIST)

export const sheetOf = (type: SheetType): SheetDefinition | undefined =>
  features.map((feature) => feature.sheets?.[type]).find(Boolean)

export const menuEntriesOf = <Name extends keyof Menus>(
  menu: Name,
  subject: Menus[Name],
): MenuEntry<Menus[Name]>[] =>
  features
    .flatMap((feature) => feature.menuEntries?.[menu] ?? [])
    .filter((entry) => entry.isShown?.(subject) ?? true)
    .sort(byOrder)

export const availableSidebarRows = (): (SidebarRow & { key: string })[] =>
  features
    .flatMap((feature) => Object.entries(feature.sidebarRows ?? {}))
    .map(([key, row]) => ({ key, ...row }))
    .filter((row) => row.isShown?.() ?? true)
    .sort(byOrder)

export const draftKindOf = (key: string): DraftKind | undefined =>
  features
    .flatMap((feature) => Object.entries(feature.drafts ?? {}))
    .find(([beginning]) => key.startsWith(beginning))?.[1]

export const settingsPanesOf = (tab: string): SettingsPane[] =>
  features.flatMap((feature) => feature.settingsPanes?.[tab] ?? []).sort(byOrder)
