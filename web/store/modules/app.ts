import { defineStore } from 'pinia'
import { computed, reactive, toRefs } from 'vue'
import { isFlag, oneOf } from '@common/checks'
import type { FileStorageInfo } from '@common/memos/videoFiles'
import { ApiClient } from '@web/services'
import { fieldSetter } from '../fieldSetter'

export type TrayFeature = 'newNote' | 'openApp' | 'openAgent' | 'close'
export type ExportHtmlMode = 'auto' | 'traditional' | 'streaming'
export type WebLogMode = 'errorOnly' | 'full'

export interface UiSettings {
  font: string
  /** px, as are all sizes here. */
  fontSize: number
  lineHeight: number
  link_collapse: boolean
}

export interface DailyReviewSettings {
  /** Of the setting that the service keeps; empty before it was first saved. */
  id: number | string
  type: 'all' | 'tagged' | 'untagged' | 'noTag'
  selected_tags: string[]
  time_period: string
  /** Memos a day. */
  count: number
  home_notify: 0 | 1
  /** "HH:mm", or "no_remind". */
  at: string
}

/** What the service draws by, and that it reminds nobody, until a rule is saved. */
export const RULE_OF_NEW_USERS: Readonly<DailyReviewSettings> = {
  id: '',
  type: 'all',
  selected_tags: [],
  time_period: 'all',
  count: 12,
  home_notify: 1,
  at: 'no_remind',
}

const STORAGE_WARNING_SHARE = 0.9

const beginning = () => ({
  sidebar: {
    width: 280,
    expand_pinned_tags: true,
    expand_achievement: true,
    hidden_nav_items: [] as string[],
  },
  /** Whether a memo's date has never been changed here. */
  editMemoCreateDate: { showDot: true },
  zenMode: false,
  ui: { font: 'default', fontSize: 14, lineHeight: 1.8, link_collapse: true } as UiSettings,
  isSpelling: false,
  /** Searches use the full-text index. */
  flexSearchEnabled: false,
  exportHtmlMode: 'auto' as ExportHtmlMode,
  disableSystemProxy: true,
  newNoteCloseAfterPublish: false,
  webLogMode: 'errorOnly' as WebLogMode,
  /** Memo cards say where a memo came from. */
  memoFromDisplay: false,
  agentEnabled: true,
  /** Ids, as text, of the users who have read what the agent's entry is for. */
  agentEntryExplainedUsers: [] as string[],
  trayFeature: 'newNote' as TrayFeature,
  dailyReviewSettings: { ...RULE_OF_NEW_USERS },
  fileStorageInfo: null as FileStorageInfo | null,
})

export type AppState = ReturnType<typeof beginning>

const isWebLogMode = oneOf('errorOnly', 'full')

/** The preferences of this device. */
export const useAppStore = defineStore(
  'app',
  () => {
    const state = reactive(beginning())
    const set = fieldSetter(state)
    /** Sets a field of a group. The group is looked up each time: restoring replaces it. */
    const setIn =
      <Group extends 'sidebar' | 'editMemoCreateDate' | 'ui', Field extends keyof AppState[Group]>(
        group: Group,
        field: Field,
      ) =>
      (value: AppState[Group][Field]): void =>
        void (state[group][field] = value)

    return {
      ...toRefs(state),
      sidebarWidth: computed(() => state.sidebar.width),
      expandPinnedTags: computed(() => state.sidebar.expand_pinned_tags),
      expandAchievement: computed(() => state.sidebar.expand_achievement),
      hiddenSidebarNavItems: computed(() => state.sidebar.hidden_nav_items),
      font: computed(() => state.ui.font || 'default'),
      fontSize: computed(() => state.ui.fontSize || 14),
      lineHeight: computed(() => state.ui.lineHeight || 1.8),
      linkCollapse: computed(() => state.ui.link_collapse),

      $reset: () => void Object.assign(state, beginning()),
      /** Older versions kept some switches as text. */
      restoreState(restored: AppState) {
        const { zenMode, agentEnabled, newNoteCloseAfterPublish, webLogMode } = restored
        Object.assign(state, restored, {
          zenMode: isFlag(zenMode) ? zenMode : zenMode === 'on',
          agentEnabled: agentEnabled !== false,
          newNoteCloseAfterPublish: newNoteCloseAfterPublish === true,
          webLogMode: isWebLogMode(webLogMode) ? webLogMode : 'errorOnly',
        })
      },

      setSidebarWidth: setIn('sidebar', 'width'),
      updateExpandPinnedTags: setIn('sidebar', 'expand_pinned_tags'),
      updateExpandAchievement: setIn('sidebar', 'expand_achievement'),
      hideSidebarNavItem(item: string) {
        const hidden = state.sidebar.hidden_nav_items
        if (item && !hidden.includes(item)) state.sidebar.hidden_nav_items = [...hidden, item]
      },
      restoreSidebarNavItem(item: string) {
        const { sidebar } = state
        sidebar.hidden_nav_items = sidebar.hidden_nav_items.filter((hidden) => hidden !== item)
      },
      updateEditMemoCreateDateDot: setIn('editMemoCreateDate', 'showDot'),

      updateFontStyle: setIn('ui', 'font'),
      updateFontSize: setIn('ui', 'fontSize'),
      updateLineHeight: setIn('ui', 'lineHeight'),
      updateLinkCollapse: setIn('ui', 'link_collapse'),
      updateZenMode: set('zenMode'),
      updateSpelling: set('isSpelling'),
      updateMemoFromDisplay: set('memoFromDisplay'),

      updateFlexSearchEnabled: set('flexSearchEnabled'),
      updateExportHtmlMode: set('exportHtmlMode'),
      updateDisableSystemProxy: set('disableSystemProxy'),
      updateWebLogMode: set('webLogMode'),
      updateNewNoteCloseAfterPublish: set('newNoteCloseAfterPublish'),
      updateTrayFeature: set('trayFeature'),

      setAgentEnabled: set('agentEnabled'),
      markAgentEntryExplained(userId: number | string | null | undefined) {
        const user = String(userId ?? '')
        const users = state.agentEntryExplainedUsers
        if (user && !users.includes(user)) state.agentEntryExplainedUsers = [...users, user]
      },

      updateDailyReviewSettings: (changes: Partial<DailyReviewSettings>) =>
        void Object.assign(state.dailyReviewSettings, changes),

      /** Asks how much the account stores; the warning is due once nine tenths of its room are taken. */
      async fetchFileStorageInfo({ silent = false } = {}) {
        const outcome = await ApiClient.get<FileStorageInfo>('/file/my_info', {}, { silent })
        if (outcome.kind !== 'done') return { data: null, shouldShowWarning: false }
        const { data } = outcome
        state.fileStorageInfo = data
        const share = data?.max_storage ? data.used_storage / data.max_storage : 0
        if (share < STORAGE_WARNING_SHARE) return { data, shouldShowWarning: false }
        return { data, shouldShowWarning: true, usagePercent: share * 100 }
      },
    }
  },
  { persist: { isShared: true } },
)
