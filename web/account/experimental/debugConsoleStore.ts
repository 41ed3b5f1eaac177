import { defineStore } from 'pinia'

/** Whether a console shows inside the page, for internal users. It outlives sign-out. */
export const useDebugConsoleStore = defineStore('debugConsole', {
  state: () => ({ enabled: false }),
  persist: { key: 'kovra_debug_console' },
  actions: {
    updateEnabled(enabled: boolean) {
      this.enabled = enabled
    },
  },
})
