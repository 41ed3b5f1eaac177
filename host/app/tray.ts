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

/** The icon in the panel of the desktop. It stands there while somebody is signed in. */
export class AppTray {
  private isCreated = false

  constructor(private readonly app: AppManager) {}

  create(): void {
    const { desktop, configuration, menuManager, windowManager, store } = this.app
    if (this.isCreated || store.get('trayFeature', 'newNote', isTrayFeature) === 'close') return
    this.isCreated = true
    desktop.tray.show({
      icon: join(configuration.pagesFolder, ICONS[desktop.system]),
      tooltip: 'kovra',
      menu: () => menuManager.trayMenu(),
      activate: () => windowManager.mainWindow.showWindow(),
    })
  }

  remove(): void {
    if (!this.isCreated) return
    this.isCreated = false
    this.app.desktop.tray.hide()
  }
}
