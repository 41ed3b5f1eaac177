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

/** The icon in the panel of the desktop. It stands there while somebody is signed in, and the quick-note window with it. */
export class AppTray {
  isCreated = false

  constructor(private readonly needs: TrayNeeds) {}

  create(): void {
    const { desktop, configuration, menu, windowManager } = this.needs
    if (this.isCreated || this.feature === 'close') return
    this.isCreated = true
    desktop.tray.show({
      icon: join(configuration.pagesFolder, ICONS[desktop.system]),
      tooltip: 'kovra',
      menu,
      activate: () => this.activate(),
    })
    windowManager.trayWindow.createSoon()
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
    this.isCreated = false
    this.needs.windowManager.trayWindow.remove()
    this.needs.desktop.tray.hide()
  }
}
