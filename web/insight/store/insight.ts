import { defineStore } from 'pinia'
import { currentDay, daysAgo } from '@common/dates'
import { resolveDateRange } from '@common/insight/scope'

/** The days of a range by its older name. Its "last seven days" reach back one day further than a scope's. */
export function daysOfRange(range: string): { startDate: string | null; endDate: string | null } {
  const today = currentDay(Date.now())
  if (range === 'custom' || range === 'last7Days')
    return { startDate: daysAgo(7, Date.now()).slice(0, 10), endDate: today }
  return resolveDateRange(range === 'week' || range === 'month' ? range : 'all', today)
}

const openSetting = () => ({
  dateRange: 'none',
  tagRange: 'all',
  startDate: null as string | null,
  endDate: null as string | null,
  containTags: [] as string[],
})

/** The range that goes along with an insight over chosen memos. A perspective has a scope of its own. */
export const useInsightStore = defineStore('insight', {
  state: () => ({
    setting: openSetting(),
    /** What is ticked in the tag filter sheet, as paths. */
    selectedTags: [] as string[],
  }),
  persist: {},
  actions: {
    setDateRange(dateRange: string) {
      Object.assign(this.setting, { dateRange }, daysOfRange(dateRange))
    },
    setTagRange(tagRange: string) {
      this.setting.tagRange = tagRange
      if (tagRange === 'all') this.setting.containTags = []
    },
    setSelectedTags(paths: readonly string[] = []) {
      this.selectedTags = [...paths]
    },
    resetSetting() {
      this.setting = openSetting()
      this.selectedTags = []
    },
  },
})
