/** Where the sidebar shows when it does not stand beside the main column. */
import { defineStore } from 'pinia'
import { useRootStore } from '@web/store'

export const NARROW_WINDOW = 768

export const useSidebarStore = defineStore('home.sidebar', {
  state: () => ({
    /** Over a narrow window. */
    isDrawerOpen: false,
    /** Slid in at the left edge. */
    isFloating: false,
  }),
})

/** Brings the sidebar back: into its rail, or over a narrow window. */
export function openSidebar(): void {
  if (window.innerWidth <= NARROW_WINDOW) useSidebarStore().isDrawerOpen = true
  else useRootStore().setSidebarShow(1)
}

/** Closes the drawer of a narrow window. Anywhere else the sidebar stays. */
export const closeSidebar = (): void => void (useSidebarStore().isDrawerOpen = false)

export function toggleSidebar(): void {
  const root = useRootStore()
  root.setSidebarShow(root.sidebarShow ? 0 : 1)
  useSidebarStore().isFloating = false
}
