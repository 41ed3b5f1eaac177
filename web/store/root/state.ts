import { isNumber, isRecord, isText } from '@common/checks'
import { mergeHotkeys, type HotkeyBinding } from '@common/hotkeys'
import type { User } from '@common/service/answer'
import type { DBUtil } from '@web/data'
import { isMac } from '@web/services'
import {
  asFlag,
  asJson,
  asList,
  asNumber,
  asOneOf,
  asTexts,
  pageStorage,
  storedValue,
  type StoredValue,
} from '../pageStorage'
import type { UserSetting } from './userSettings'

type Answer<Name extends 'getTags' | 'getPinnedTags'> = Awaited<ReturnType<(typeof DBUtil)[Name]>>[number]
/** A tag in use: how often, and how the sidebar shows it. */
export type SidebarTag = Answer<'getTags'>
export type PinnedTag = Answer<'getPinnedTags'>

export interface Emoji {
  emoji: string
  en_name: string
  zh_name: string
  en_category: string
  zh_category: string
}

export interface NotificationItem {
  id: number | string
  /** HTML */
  content: string
  created_at: string
  readed: boolean | 0 | 1
}

/** How the advanced filter panel narrows a list. */
export interface AdvancedSearchQuery {
  /** Two days "YYYY-MM-DD", or none. */
  date: string[]
  datePreset: 'thisMonth' | 'lastMonth' | '7days' | '30days' | 'custom' | null
  contain: 'all' | 'contain' | 'notContain' | 'noTag'
  other: ('image' | 'video' | 'link' | 'record')[]
  memoFrom: ('ai' | 'api' | 'paste')[]
  /** The first of `tags`, or empty. */
  tag: string
  tags: string[]
  keyword: string
}

const isUser = (value: unknown): value is User | null => isRecord(value)
const isTagEmojis = (value: unknown): value is Record<string, string | number> | null => isRecord(value)
const isSearchQuery = (value: unknown): value is AdvancedSearchQuery | null => isRecord(value)
const isEmoji = (value: unknown): value is Emoji => isRecord(value) && isText(value.emoji)
const isHotkey = (value: unknown): value is HotkeyBinding => isRecord(value) && isText(value.action)
const isSetting = (value: unknown): value is UserSetting =>
  isRecord(value) && (isNumber(value.type) || isText(value.type))

const nothing = () => null

/**
 * The fields that survive a restart, each under a key of its own name. All windows share these keys and
 * read them when they start.
 */
const stored = {
  /** Null while nobody is signed in. */
  me: storedValue('me', asJson(isUser, nothing)),
  theme: storedValue('theme', asOneOf('auto', 'light', 'dark')),
  hotkeys: storedValue<HotkeyBinding[]>('hotkeys', {
    read: (text) => mergeHotkeys(asList(isHotkey).read(text), isMac()),
    write: JSON.stringify,
  }),
  /** 1 shown, 0 hidden. */
  sidebarShow: storedValue('sidebarShow', asNumber(1)),
  /** 1 while the app is locked. */
  lock: storedValue('lock', asNumber(0)),
  /** When the app locks itself: "-1" never, "0" when the window is left, else after so many idle minutes. */
  passwordCode: storedValue<string>('passwordCode', {
    read: (text) => text || '-1',
    write: (code) => code,
  }),
  /** The quick-note window stays on top. */
  trayPinned: storedValue('trayPinned', asFlag(false)),
  /** The app starts with the system. */
  startUp: storedValue('startUp', asFlag(false)),
  advancedSearchQuery: storedValue('advancedSearchQuery', asJson(isSearchQuery, nothing)),

  /** Tag paths whose rows are open, the last opened first. */
  expandedTagValues: storedValue('expandedTagValues', asTexts()),
  expandedPinnedTagValues: storedValue('expandedPinnedTagValues', asTexts()),
  /** 1 while the section with all tags is open. */
  expand_all_tags: storedValue('expand_all_tags', asNumber(1)),
  /** Icons of tags, by tag name; -1 marks one that was removed. */
  emoji_tag: storedValue('emoji_tag', asJson(isTagEmojis, nothing)),
  /** Emojis lately chosen as icons. */
  recent_tags: storedValue('recent_tags', asTexts()),
  emojis: storedValue('emojis', asList(isEmoji)),
}

type Stored = typeof stored
type ValueOf<Handle> = Handle extends StoredValue<infer Value> ? Value : never
export type StoredFields = { -readonly [Name in keyof Stored]: ValueOf<Stored[Name]> }

const NARROW_PAGE_WIDTH = 640

const memoryFields = () => ({
  /** The page is narrow. */
  is_mobile: document.body.clientWidth <= NARROW_PAGE_WIDTH,
  isOnLine: true,

  tags: [] as SidebarTag[],
  pinned_tags: [] as PinnedTag[],

  /** What the memo list is narrowed to. */
  selected_tag: null as string | null,
  pinned_selected_tag: null as string | null,
  /** What the home page shows in place of the list, "search" for instance. */
  selected_source: null as string | null,
  start_date: null as string | null,
  end_date: null as string | null,
  type: null as string | null,
  query: null as string | null,

  /** A memo is open over the list. */
  isOpenMemo: false,
  /** The editor for new memos has the focus. */
  focused: false,
  /** The memo that is being edited in its place. */
  editMemoSlug: '',

  notifications: [] as NotificationItem[],
  notificationUnreadCount: 0,
  notificationLatestId: null as string | null,
})

export type RootState = StoredFields & ReturnType<typeof memoryFields> & { user_settings: UserSetting[] }

/** The settings that the service keeps for a user, so that a page knows them before it answers. */
export const settingsCache = (userId: unknown) =>
  storedValue(`user_settings_cache_${userId}`, asList(isSetting))

/** The state of a page that just started. */
export function initialState(): RootState {
  const kept = Object.fromEntries(
    Object.entries(stored).map(([name, value]) => [name, value.read()]),
  ) as StoredFields
  const user_settings = kept.me?.id ? settingsCache(kept.me.id).read() : []
  return { ...memoryFields(), ...kept, user_settings }
}

/** Changes a field and keeps it for the next start. */
export function keep<Name extends keyof StoredFields>(
  state: RootState,
  name: Name,
  value: StoredFields[Name],
): void {
  Object.assign(state, { [name]: value })
  const handle: { write(value: never): void } = stored[name]
  handle.write(value as never)
}

/** What the user chooses in one window holds in all. A change of the user is another matter: the page starts anew. */
export function followOtherWindows(state: RootState): void {
  pageStorage.onOtherWindowChange((key) => {
    if (key === 'theme' || key === 'hotkeys' || key === 'passwordCode')
      Object.assign(state, { [key]: stored[key].read() })
    // Signing out removes it, which opens no lock: the page starts anew.
    if (key === 'lock' && pageStorage.get(key) !== null) state.lock = stored.lock.read()
    if (key !== 'me') return
    const me = stored.me.read()
    if (me && me.id === state.me?.id) state.me = me
  })
}
