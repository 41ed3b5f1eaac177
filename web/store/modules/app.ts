import { defineStore } from 'pinia'
import { isFlag, oneOf } from '@common/checks'
import { ApiClient } from '@web/services'

export type TrayFeature = 'newNote' | 'openApp' | 'openAgent' | 'close'
export type ExportHtmlMode = 'auto' | 'traditional' | 'streaming'
export type WebLogMode = 'errorOnly' | 'full'

export interface UiSettings {
  theme: string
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

export interface FileStorageInfo {
  used_storage: number
  max_storage: number
  [limit: string]: unknown
}

const STORAGE_WARNING_SHARE = 0.9

const beginning = () => ({
  sidebar: {
    width: 280,
    expand_pinned_tags: true,
    expand_achievement: true,
    hidden_nav_items: [] as string[],
  },
  /** A dot on the entries of new functions, until they were first opened. */
  history: { showDot: true },
  editMemoCreateDate: { showDot: true },
  zenMode: false,
  ui: { theme: 'auto', font: 'default', fontSize: 14, lineHeight: 1.8, link_collapse: true } as UiSettings,
  isSpelling: false,
  /** Searches use the full-text index. */
  flexSearchEnabled: false,
  exportHtmlMode: 'auto' as ExportHtmlMode,
  disableSystemProxy: true,
  newNoteCloseAfterPublish: false,
  webLogMode: 'errorOnly' as WebLogMode,
  isNotagMemo: false,
  /** Memo cards say where a memo came from. */
  memoFromDisplay: false,
  agentEnabled: true,
  /** Ids, as text, of the users who have read what the agent's entry is for. */
  agentEntryExplainedUsers: [] as string[],
  trayFeature: 'newNote' as TrayFeature,
  dailyReviewSettings: {
    id: '',
    type: 'all',
    selected_tags: [],
    time_period: '6m',
    count: 12,
    home_notify: 1,
    at: '00:00',
  } as DailyReviewSettings,
  selectedTags: [] as string[],
  fileStorageInfo: null as FileStorageInfo | null,
})

export type AppState = ReturnType<typeof beginning>

const isWebLogMode = oneOf('errorOnly', 'full')

/** The preferences of this device. */
export const useAppStore = defineStore('app', {
  state: beginning,
  persist: {},
  getters: {
    sidebarWidth: (state) => state.sidebar.width,
    expandPinnedTags: (state) => state.sidebar.expand_pinned_tags,
    expandAchievement: (state) => state.sidebar.expand_achievement,
    hiddenSidebarNavItems: (state) => state.sidebar.hidden_nav_items,
    showMemoHistoryMenuDot: (state) => state.history.showDot,
    showEditMemoCreateDateDot: (state) => state.editMemoCreateDate.showDot,
    font: (state) => state.ui.font || 'default',
    theme: (state) => state.ui.theme,
    fontSize: (state) => state.ui.fontSize || 14,
    lineHeight: (state) => state.ui.lineHeight || 1.8,
    linkCollapse: (state) => state.ui.link_collapse,
    uiSettings: (state) => state.ui,
  },
  actions: {
    /** Older versions kept some switches as text. */
    restoreState(restored: AppState) {
      const { zenMode, agentEnabled, newNoteCloseAfterPublish, webLogMode } = restored
      Object.assign(this.$state, restored, {
        zenMode: isFlag(zenMode) ? zenMode : zenMode === 'on',
        agentEnabled: agentEnabled !== false,
        newNoteCloseAfterPublish: newNoteCloseAfterPublish === true,
        webLogMode: isWebLogMode(webLogMode) ? webLogMode : 'errorOnly',
      })
    },

    setSidebarWidth(width: number) {
      this.sidebar.width = width
    },
    updateExpandPinnedTags(isExpanded: boolean) {
      this.sidebar.expand_pinned_tags = isExpanded
    },
    updateExpandAchievement(isExpanded: boolean) {
      this.sidebar.expand_achievement = isExpanded
    },
    setHiddenSidebarNavItems(items: string[]) {
      this.sidebar.hidden_nav_items = items
    },
    hideSidebarNavItem(item: string) {
      const hidden = this.sidebar.hidden_nav_items
      if (item && !hidden.includes(item)) this.sidebar.hidden_nav_items = [...hidden, item]
    },
    restoreSidebarNavItem(item: string) {
      this.sidebar.hidden_nav_items = this.sidebar.hidden_nav_items.filter((hidden) => hidden !== item)
    },
    setShowMemoHistoryMenuDot(isShown: boolean) {
      this.history.showDot = isShown
    },
    updateEditMemoCreateDateDot(isShown: boolean) {
      this.editMemoCreateDate.showDot = isShown
    },

    updateFontStyle(font: string) {
      this.ui.font = font
    },
    updateTheme(theme: string) {
      this.ui.theme = theme
    },
    updateFontSize(size: number) {
      this.ui.fontSize = size
    },
    updateLineHeight(height: number) {
      this.ui.lineHeight = height
    },
    updateLinkCollapse(isCollapsed: boolean) {
      this.ui.link_collapse = isCollapsed
    },
    updateZenMode(isOn: boolean) {
      this.zenMode = isOn
    },
    updateSpelling(isOn: boolean) {
      this.isSpelling = isOn
    },
    updateMemoFromDisplay(isShown: boolean) {
      this.memoFromDisplay = isShown
    },
    updateNotagMemo(isOn: boolean) {
      this.isNotagMemo = isOn
    },

    updateFlexSearchEnabled(isOn: boolean) {
      this.flexSearchEnabled = isOn
    },
    updateExportHtmlMode(mode: ExportHtmlMode) {
      this.exportHtmlMode = mode
    },
    updateDisableSystemProxy(isDirect: boolean) {
      this.disableSystemProxy = isDirect
    },
    updateWebLogMode(mode: WebLogMode) {
      this.webLogMode = mode
    },
    updateNewNoteCloseAfterPublish(isOn: boolean) {
      this.newNoteCloseAfterPublish = isOn
    },
    updateTrayFeature(feature: TrayFeature) {
      this.trayFeature = feature
    },

    setAgentEnabled(isEnabled: boolean) {
      this.agentEnabled = isEnabled
    },
    markAgentEntryExplained(userId: number | string | null | undefined) {
      const user = String(userId ?? '')
      if (user && !this.agentEntryExplainedUsers.includes(user)) this.agentEntryExplainedUsers.push(user)
    },

    updateSelectedTags(tags: string[]) {
      this.selectedTags = tags
    },
    updateDailyReviewSettings(changes: Partial<DailyReviewSettings>) {
      Object.assign(this.dailyReviewSettings, changes)
    },
    /** Sends the settings of the daily review to the service, which shows a refusal by itself. */
    async saveReviewSetting() {
      const { id, type, selected_tags, time_period, home_notify, at, count } = this.dailyReviewSettings
      await ApiClient.put(`/notify_setting/${encodeURIComponent(id)}`, {
        type: 'inapp',
        allow_tags: type === 'tagged' ? selected_tags : [],
        deny_tags: type === 'untagged' ? selected_tags : [],
        time_period,
        home_notify,
        no_tags: type === 'noTag' ? 1 : '',
        at: at === 'no_remind' ? '' : at,
        daily_limit: count,
      })
    },

    setFileStorageInfo(info: FileStorageInfo | null) {
      this.fileStorageInfo = info
    },
    /** Asks how much the account stores; the warning is due once nine tenths of its room are taken. */
    async fetchFileStorageInfo() {
      const outcome = await ApiClient.get<FileStorageInfo>('/file/my_info')
      if (outcome.kind !== 'done') return { data: null, shouldShowWarning: false }
      const data = outcome.data
      this.setFileStorageInfo(data)
      const share = data?.max_storage ? data.used_storage / data.max_storage : 0
      if (share < STORAGE_WARNING_SHARE) return { data, shouldShowWarning: false }
      return { data, shouldShowWarning: true, usagePercent: share * 100 }
    },
  },
})
