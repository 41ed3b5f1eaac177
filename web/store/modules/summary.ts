import { defineStore } from 'pinia'

/** The sheet with the summary of the user's writing. */
export const useSummaryStore = defineStore('summary', {
  state: () => ({
    showSummary: false,
    /** The day to which the sheet scrolls when it opens; empty for none. */
    activeDay: '',
  }),
  actions: {
    openSummary(day: string) {
      this.activeDay = day
      this.showSummary = true
    },
    closeSummary() {
      this.activeDay = ''
      this.showSummary = false
    },
    updateActiveDay(day: string) {
      this.activeDay = day
    },
  },
})
