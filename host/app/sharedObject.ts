import type { SystemName } from '../platform/desktop'

/** Accelerator texts of the shortcuts that menus show and the system listens to. */
export interface GlobalHotkeys {
  trayHotKey: string
  reloadHotKey: string
  settingHotKey: string
  openHotKey: string
  agentHotKey: string
}

/**
 * The live state that the parts of the host share. Nothing of it is stored. What pages may read of the
 * host's state lies in `SharedState`, of which every page has a copy.
 */
export interface SharedObject extends GlobalHotkeys {
  /** Until it is true, windows hide instead of closing. It never turns back. */
  isAppQuitting: boolean
  disableSystemProxy: boolean
  /** While the client is locked, no window with memos is opened. */
  isLocked: boolean
}

export const createSharedObject = (system: SystemName): SharedObject => ({
  isAppQuitting: false,
  disableSystemProxy: true,
  isLocked: false,
  trayHotKey: 'CommandOrControl+Shift+N',
  reloadHotKey: 'CommandOrControl+R',
  settingHotKey: 'CommandOrControl+,',
  openHotKey: 'CommandOrControl+Shift+O',
  agentHotKey: system === 'mac' ? 'Alt+Command+A' : 'Alt+Shift+A',
})
