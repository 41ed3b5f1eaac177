/** Where the sidebar is: beside the main column, or over it. */
import { defineStore } from 'pinia'
import { computed } from 'vue'
import { isInPhoneApp } from '@web/kit/sheet/phoneApp'
import { useRootStore } from '@web/store'

export const useSidebarStore = defineStore('home.sidebar', {
  state: () => ({
    /** In a drawer over a narrow window. */
    isDrawerOpen: false,
    /** Slid in at the left edge of a wide one. */
    isFloating: false,
  }),
})

/** Whether the sidebar stands beside the main column. In the phone app there is none. */
export function useSidebarBeside() {
  const root = useRootStore()
  return computed(() => !root.is_mobile && Boolean(root.sidebarShow) && !isInPhoneApp())
}

/** Brings the sidebar back: beside the main column, or over a narrow window. */
export function openSidebar(): void {
  const root = useRootStore()
  if (root.is_mobile) useSidebarStore().isDrawerOpen = true
  else root.setSidebarShow(1)
}

/** Puts away a sidebar that lies over the page. One that stands beside the main column stays. */
export const closeSidebar = (): void => useSidebarStore().$reset()

export function toggleSidebar(): void {
  const root = useRootStore()
  root.setSidebarShow(root.sidebarShow ? 0 : 1)
  closeSidebar()
}
