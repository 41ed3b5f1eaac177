/** The application menu and the menu of the tray icon, in the language and with the keys of the moment. */
import { join } from 'node:path'
import { isText } from '@common/checks'
import type { AppManager } from '../app/appManager'
import { logFolderOf } from '../log/logging'
import type { MenuItem } from '../platform/desktop'
import { action, separator, standard, submenu } from './menuItems'

export class AppMenuManager {
  constructor(private readonly app: AppManager) {}

  /** Menus are built anew whenever the language or a shortcut changes. */
  applicationMenu(): readonly MenuItem[] {
    return [
      this.applicationEntry(),
      this.fileMenu(),
      this.editMenu(),
      this.viewMenu(),
      this.windowMenu(),
      this.helpMenu(),
    ]
  }

  /** HarmonyOS has its own way to end a client, and no global shortcuts for the first two. */
  trayMenu(): readonly MenuItem[] {
    const quit = action(this.t('tray.quit'), () => void this.app.events.quit(), 'CommandOrControl+Q')
    return [...this.openingItems(), this.preferencesItem('tray.settings'), ...(this.isOhos ? [] : [quit])]
  }

  private get isMac(): boolean {
    return this.app.desktop.system === 'mac'
  }

  private get isOhos(): boolean {
    return this.app.desktop.system === 'ohos'
  }

  private t(key: string): string {
    return this.app.translator.$t(`electron.menu.${key}`)
  }

  private applicationEntry(): MenuItem {
    const t = (name: string): string => this.t(`application.app.${name}`)
    if (!this.isMac) return submenu('kovra', [this.aboutItem(), separator, this.quitItem('app.quit')])
    return submenu('kovra', [
      this.aboutItem(),
      separator,
      this.preferencesItem('application.app.preferences'),
      separator,
      standard(t('services'), 'services'),
      separator,
      standard(t('hide'), 'hide'),
      standard(t('hide_others'), 'hideOthers'),
      standard(t('unhide'), 'unhide'),
      separator,
      this.quitItem('app.quit', 'CommandOrControl+Q'),
    ])
  }

  private fileMenu(): MenuItem {
    const { mainWindow } = this.app.windowManager
    const t = (name: string): string => this.t(`application.file.${name}`)
    return submenu(t('file'), [
      ...this.openingItems(),
      action(t('sync'), () => mainWindow.send('sync'), 'CommandOrControl+S'),
      this.isMac
        ? standard(t('close'), 'close', 'CommandOrControl+W')
        : this.quitItem('file.quit', 'CommandOrControl+Q'),
    ])
  }

  private editMenu(): MenuItem {
    const t = (name: string): string => this.t(`application.edit.${name}`)
    return submenu(t('edit'), [
      standard(t('undo'), 'undo', 'CommandOrControl+Z'),
      standard(t('redo'), 'redo', 'Shift+CommandOrControl+Z'),
      separator,
      standard(t('cut'), 'cut', 'CommandOrControl+X'),
      standard(t('copy'), 'copy', 'CommandOrControl+C'),
      standard(t('paste'), 'paste', 'CommandOrControl+V'),
      standard(t('select_all'), 'selectAll', 'CommandOrControl+A'),
    ])
  }

  private viewMenu(): MenuItem {
    const { shared, windowManager } = this.app
    const { mainWindow } = windowManager
    const t = (name: string): string => this.t(`application.view.${name}`)
    return submenu(t('view'), [
      action(t('reload'), () => mainWindow.send('reload'), shared.reloadHotKey),
      standard(t('toggle_developer_tools'), 'toggleDeveloperTools'),
      separator,
      standard(t('reset_zoom'), 'resetZoom', 'CommandOrControl+0'),
      standard(t('zoom_in'), 'zoomIn', 'CommandOrControl+='),
      standard(t('zoom_out'), 'zoomOut', 'CommandOrControl+-'),
      separator,
      standard(t('toggle_full_screen'), 'toggleFullScreen', this.isMac ? 'Control+Command+F' : 'F11'),
      {
        kind: 'check',
        label: t('always_on_top'),
        isChecked: shared.alwaysOnTop,
        choose: ({ isChecked }) => {
          shared.alwaysOnTop = isChecked
          mainWindow.win?.setOnTop(isChecked)
        },
      },
    ])
  }

  private windowMenu(): MenuItem {
    const t = (name: string): string => this.t(`application.window.${name}`)
    return submenu(
      t('window'),
      [
        standard(t('minimize'), 'minimise', this.isMac ? 'CommandOrControl+M' : undefined),
        standard(t('zoom'), 'zoom'),
        ...(this.isMac
          ? [separator, standard(t('front'), 'front')]
          : [standard(t('close'), 'close', 'CommandOrControl+W')]),
      ],
      'window',
    )
  }

  private helpMenu(): MenuItem {
    const { configuration, desktop, windowManager, cache, translator } = this.app
    const { helpSite, storeAddress, userDataFolder } = configuration
    const { mainWindow } = windowManager
    const t = (name: string): string => this.t(`application.help.${name}`)
    const open = (address: string) => (): void => void desktop.shell.openAddress(address)
    return submenu(
      t('help'),
      [
        ...(storeAddress ? [action(t('appRate'), open(storeAddress))] : []),
        ...(helpSite
          ? [action(t('learn_more'), open(`${helpSite}/${translator.locale === 'zh' ? '' : 'en/'}`))]
          : []),
        action(t('feedback'), () => mainWindow.openFeedback()),
        action(t('log'), () => void desktop.shell.showInFolder(join(logFolderOf(userDataFolder), 'app.log'))),
        action(t('clearCache'), async () => {
          await cache.deleteFiles()
          mainWindow.send('clear')
        }),
        ...(this.isMac
          ? []
          : [separator, this.aboutItem(), this.preferencesItem('application.app.preferences')]),
      ],
      'help',
    )
  }

  /** What both the File menu and the tray menu begin with. */
  private openingItems(): readonly MenuItem[] {
    const { shared, windowManager } = this.app
    const { mainWindow } = windowManager
    const keyOf = (key: string): string | undefined => (this.isOhos ? undefined : key)
    return [
      // Shows the main window, whose editor then takes the focus.
      action(this.t('tray.show'), () => mainWindow.showWindow(), keyOf(shared.trayHotKey)),
      action(
        this.t('tray.open'),
        () => (this.isOhos ? mainWindow.toggleWindow() : mainWindow.showWindow()),
        keyOf(shared.openHotKey),
      ),
    ]
  }

  private preferencesItem(key: string): MenuItem {
    const { shared, windowManager } = this.app
    return action(this.t(key), () => windowManager.mainWindow.loadAccount(), shared.settingHotKey)
  }

  private quitItem(key: string, accelerator?: string): MenuItem {
    return action(this.t(`application.${key}`), () => void this.app.events.quitInOrder(), accelerator)
  }

  private aboutItem(): MenuItem {
    return action(this.t('application.app.about'), () => void this.showAbout())
  }

  private async showAbout(): Promise<void> {
    const { configuration, desktop, store, translator } = this.app
    // What the page was built as, once it has told.
    const version = store.get('appConfig.VUE_APP_VERSION', configuration.version, isText)
    const date = store.get('appConfig.VUE_APP_BUILD_TIME', '', isText)
    await desktop.dialogs.showMessage({
      kind: 'info',
      title: translator.$t('hostBoxes.about.title'),
      message: '',
      detail: translator.$t('hostBoxes.about.detail', {
        version: configuration.storeAddress ? `${version}(mas)` : version,
        date,
      }),
      buttons: [translator.$t('hostBoxes.about.confirm')],
    })
  }
}
