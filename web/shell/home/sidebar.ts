/** Where the sidebar shows while it does not stand beside the main column. */
import { defineStore } from 'pinia'
import { useRootStore } from '@web/store'

/** Up to this width, in px, the window has no room for two columns. */
const NARROW_WINDOW = 768

export const useSidebarStore = defineStore('home.sidebar', {
  state: () => ({
    /** In a drawer over a narrow window. */
    isDrawerOpen: false,
    /** Slid in at the left edge of a wide one. */
    isFloating: false,
  }),
})

/** Brings the sidebar back: beside the main column, or over a narrow window. */
export function openSidebar(): void {
  if (window.innerWidth <= NARROW_WINDOW) useSidebarStore().isDrawerOpen = true
  else useRootStore().setSidebarShow(1)
}

/** Puts away a sidebar that lies over the page. One that stands beside the main column stays. */
export const closeSidebar = (): void => useSidebarStore().$reset()

export function toggleSidebar(): void {
  const root = useRootStore()
  root.setSidebarShow(root.sidebarShow ? 0 : 1)
  closeSidebar()
}
