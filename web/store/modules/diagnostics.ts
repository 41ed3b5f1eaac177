import { defineStore } from 'pinia'

const diagnosticSwitch = <const Id extends string>(id: Id, key: string) =>
  defineStore(id, {
    state: () => ({ enabled: false }),
    persist: { key },
    actions: {
      updateEnabled(enabled: boolean) {
        this.enabled = enabled
      },
    },
  })

/** Failed requests are shown in detail. Outlives sign-out. */
export const useNetworkDebugStore = diagnosticSwitch('networkDebug', 'kovra_network_debug')

/** A console inside the page, for internal users. Outlives sign-out. */
export const useDebugConsoleStore = diagnosticSwitch('debugConsole', 'kovra_debug_console')
