export interface RegisteredMenu {
  isOpen(): boolean
  forceClose(): void
  /** Whether an element lives in the menu's panel: a menu inside a menu leaves it open. */
  holds(element: Element | null): boolean
  /** What it opens from has left the page. */
  isGone(): boolean
}

const menus = new Set<RegisteredMenu>()

/** Every popover menu of the page. `MenuManager.closeAll()` closes them from anywhere. */
export const MenuManager = {
  register: (menu: RegisteredMenu) => void menus.add(menu),
  unregister: (menu: RegisteredMenu) => void menus.delete(menu),
  closeOthers(menu: RegisteredMenu, trigger: Element | null) {
    for (const other of menus)
      if (other !== menu && other.isOpen() && !other.holds(trigger)) other.forceClose()
  },
  closeAll() {
    for (const menu of menus) if (menu.isOpen()) menu.forceClose()
    MenuManager.cleanup()
  },
  /** Forgets the menus whose place in the page is gone. Each that opens again comes back by itself. */
  cleanup() {
    const gone = [...menus].filter((menu) => menu.isGone())
    for (const menu of gone) menus.delete(menu)
    if (gone.length) console.warn(`[MenuManager] Cleaned up ${gone.length} destroyed menu instances`)
  },
  getStats() {
    const total = menus.size
    const visible = [...menus].filter((menu) => menu.isOpen()).length
    return { total, visible, hidden: total - visible }
  },
}
