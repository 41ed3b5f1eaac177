import { join } from 'node:path'
import { oneOf } from '@common/checks'
import type { AppManager } from './appManager'

const isTrayFeature = oneOf('newNote', 'openApp', 'openAgent', 'close')

const ICONS = {
  windows: 'icons/icon.ico',
  ohos: 'icons/menubar.png',
  mac: 'icons/darkTemplate.png',
  linux: 'icons/tray.png',
} as const

/** The icon in the panel of the desktop. It stands there while somebody is signed in, and the quick-note window with it. */
export class AppTray {
  isCreated = false

  constructor(private readonly app: AppManager) {}

  create(): void {
    const { desktop, configuration, menuManager, windowManager } = this.app
    if (this.isCreated || this.feature === 'close') return
    this.isCreated = true
    desktop.tray.show({
      icon: join(configuration.pagesFolder, ICONS[desktop.system]),
      tooltip: 'kovra',
      menu: () => menuManager.trayMenu(),
      activate: () => this.activate(),
    })
    windowManager.trayWindow.createSoon()
  }

  private get feature() {
    return this.app.store.get('trayFeature', 'newNote', isTrayFeature)
  }

  private activate(): void {
    const { mainWindow, trayWindow } = this.app.windowManager
    if (this.feature === 'openApp') mainWindow.showWindow()
    else trayWindow.toggle()
  }

  remove(): void {
    if (!this.isCreated) return
    this.isCreated = false
    this.app.windowManager.trayWindow.remove()
    this.app.desktop.tray.hide()
  }
}
