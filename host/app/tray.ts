/*
 * Keeps the tray icon and the quick-note window in step with two things: whether the tray was
 * created, and the stored `trayFeature`. `create` and `remove` change the first and then call
 * `updateIcon`, which compares what is wanted with what is shown. After a change of the setting,
 * `updateIcon` has to be called again.
 */
import { join } from 'node:path'
import { oneOf } from '@common/checks'
import type { HostBasics } from '../basics'
import type { MenuItem } from '../platform/desktop'
import type { WindowManager } from '../windows/windowManager'

const isTrayFeature = oneOf('newNote', 'openApp', 'openAgent', 'close')

const ICONS = {
  windows: 'icons/icon.ico',
  ohos: 'icons/menubar.png',
  mac: 'icons/darkTemplate.png',
  linux: 'icons/tray.png',
} as const

interface TrayNeeds extends Pick<HostBasics, 'configuration' | 'desktop' | 'store'> {
  windowManager: WindowManager
  menu: () => readonly MenuItem[]
}

/**
 * The icon in the panel of the desktop and the quick-note window, which are there while somebody is signed in.
 * Whoever switches the icon off keeps the window and its key.
 */
export class AppTray {
  isCreated = false
  private hasIcon = false

  constructor(private readonly needs: TrayNeeds) {}

  create(): void {
    if (this.isCreated) return
    this.isCreated = true
    this.updateIcon()
    this.needs.windowManager.trayWindow.createSoon()
  }

  updateIcon(): void {
    const { desktop, configuration, menu } = this.needs
    const isWanted = this.isCreated && this.feature !== 'close'
    // Nothing happens when the icon is already as wanted, so repeated calls neither show nor hide
    // it twice.
    if (isWanted === this.hasIcon) return
    this.hasIcon = isWanted
    if (!isWanted) return desktop.tray.hide()
    desktop.tray.show({
      icon: join(configuration.pagesFolder, ICONS[desktop.system]),
      tooltip: 'kovra',
      menu,
      // The feature is read at each activation, so a change from `newNote` to `openApp` works
      // without showing the icon anew.
      activate: () => this.activate(),
    })
  }

  private get feature() {
    return this.needs.store.get('trayFeature', 'newNote', isTrayFeature)
  }

  private activate(): void {
    const { mainWindow, trayWindow, agentWindow } = this.needs.windowManager
    if (this.feature === 'openApp') mainWindow.showWindow()
    else if (this.feature === 'openAgent' && agentWindow.isEnabled) agentWindow.toggle({ fromTray: true })
    else trayWindow.toggle()
  }

  remove(): void {
    if (!this.isCreated) return
    // Must precede `updateIcon`, which hides the icon only once `isCreated` is false.
    this.isCreated = false
    this.needs.windowManager.trayWindow.remove()
    this.updateIcon()
  }
}
