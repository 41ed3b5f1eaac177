import { defineStore } from 'pinia'

/** Whether failed requests are shown in detail. It outlives sign-out. */
export const useNetworkDebugStore = defineStore('networkDebug', {
  state: () => ({ enabled: false }),
  persist: { key: 'kovra_network_debug' },
  actions: {
    updateEnabled(enabled: boolean) {
      this.enabled = enabled
    },
  },
})
