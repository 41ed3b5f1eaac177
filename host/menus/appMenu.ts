/** The application menu and the menu of the tray icon, in the language and with the keys of the moment. */
import { join } from 'node:path'
import { isText } from '@common/checks'
import type { MainEnvelopes } from '@common/host/messages'
import type { AgentWindowRequest } from '@common/host/windowMessages'
import type { HostBasics } from '../basics'
import { getLogPath } from '../log/logging'
import type { MenuItem } from '../platform/desktop'
import type { CacheManager } from '../session/imageCache'
import { hasUpdates } from '../updates/updates'
import type { WindowManager } from '../windows/windowManager'
import { action, grouped, standard, submenu } from './menuItems'

/**
 * What the menus read and act on. Labels, keys and check marks are read from here while a menu is
 * built, the windows mostly when an item is chosen.
 */
interface MenuNeeds extends HostBasics {
  windowManager: WindowManager
  cache: CacheManager
  /** The quit of the tray menu, and that of the application menu. */
  quit: () => void
  /**
   * Also ends the client from the File menu, where that has a quit item.
   */
  quitInOrder: () => void
}

/**
 * Builds plain descriptions of menus and keeps no state of its own. A menu is a picture of the
 * moment it was built in: a changed language, shortcut or set of handled messages shows up in the
 * next one that is built.
 */
export class AppMenuManager {
  constructor(private readonly needs: MenuNeeds) {}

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
    // Takes `quit`, while the quit items of the application menu go through `quitInOrder`.
    const quit = action(this.t('tray.quit'), this.needs.quit, 'CommandOrControl+Q')
    return [
      ...this.openingItems(),
      ...this.agentMenuItems({ fromTray: true }),
      ...this.preferencesItems('tray.settings'),
      ...(this.isOhos ? [] : [quit]),
    ]
  }

  private get isMac(): boolean {
    return this.needs.desktop.system === 'mac'
  }

  private get isOhos(): boolean {
    return this.needs.desktop.system === 'ohos'
  }

  /**
   * Puts the common prefix before a key: 'tray.open' is looked up as 'electron.menu.tray.open'.
   * The `t` inside each menu method narrows this further to its own section.
   */
  private t(key: string): string {
    return this.needs.translator.$t(`electron.menu.${key}`)
  }

  private applicationEntry(): MenuItem {
    const t = (name: string): string => this.t(`application.app.${name}`)
    // macOS expects settings, services, hiding and quitting in this first menu. Elsewhere the quit
    // item shows no keys here, because the one in the File menu carries them.
    const groups = this.isMac
      ? [
          [this.aboutItem(), ...this.updateItems()],
          this.preferencesItems('application.app.preferences'),
          [standard(t('services'), 'services')],
          [
            standard(t('hide'), 'hide'),
            standard(t('hide_others'), 'hideOthers'),
            standard(t('unhide'), 'unhide'),
          ],
          [this.quitItem('app.quit', 'CommandOrControl+Q')],
        ]
      : [[this.aboutItem()], [this.quitItem('app.quit')]]
    // A group may be empty, such as the settings before the page handles 'load-account'. `grouped`
    // then leaves out its line as well.
    return submenu('kovra', grouped(...groups))
  }

  private fileMenu(): MenuItem {
    const { mainWindow } = this.needs.windowManager
    const t = (name: string): string => this.t(`application.file.${name}`)
    // The last place differs by system: macOS quits from the application menu, so its File menu
    // ends with closing the window, and the others end with quitting.
    return submenu(t('file'), [
      ...this.openingItems(),
      ...this.agentMenuItems(),
      ...this.pageAction('sync', t('sync'), () => mainWindow.send('sync'), 'CommandOrControl+S'),
      this.isMac
        ? standard(t('close'), 'close', 'CommandOrControl+W')
        : this.quitItem('file.quit', 'CommandOrControl+Q'),
    ])
  }

  private editMenu(): MenuItem {
    const t = (name: string): string => this.t(`application.edit.${name}`)
    // These items carry roles instead of functions, so they work on whatever has the focus and the
    // host needs no handler for them.
    const history = [
      standard(t('undo'), 'undo', 'CommandOrControl+Z'),
      standard(t('redo'), 'redo', 'Shift+CommandOrControl+Z'),
    ]
    const clipboard = [
      standard(t('cut'), 'cut', 'CommandOrControl+X'),
      standard(t('copy'), 'copy', 'CommandOrControl+C'),
      standard(t('paste'), 'paste', 'CommandOrControl+V'),
      standard(t('select_all'), 'selectAll', 'CommandOrControl+A'),
    ]
    return submenu(t('edit'), grouped(history, clipboard))
  }

  private viewMenu(): MenuItem {
    const { shared, windowManager } = this.needs
    const { mainWindow } = windowManager
    const t = (name: string): string => this.t(`application.view.${name}`)
    // The keys for reloading are read while the menu is built, so a changed shortcut needs a new
    // menu.
    const page = [
      action(t('reload'), () => mainWindow.reload(), shared.reloadHotKey),
      // They would show what the lock covers.
      action(t('toggle_developer_tools'), () => {
        // Asked when the item is chosen, not when the menu is built, so a lock that came in
        // between still counts.
        if (!shared.isLocked) mainWindow.win?.openDeveloperTools()
      }),
    ]
    const zoom = [
      standard(t('reset_zoom'), 'resetZoom', 'CommandOrControl+0'),
      standard(t('zoom_in'), 'zoomIn', 'CommandOrControl+='),
      standard(t('zoom_out'), 'zoomOut', 'CommandOrControl+-'),
    ]
    // The check mark is what held when the menu was built, and is off when there is no main
    // window.
    const onTop: MenuItem = {
      kind: 'check',
      label: t('always_on_top'),
      isChecked: mainWindow.win?.state.isOnTop ?? false,
      // The desktop hands over the item with its new state, which is passed on as it is instead of
      // being turned round here.
      choose: ({ isChecked }) => mainWindow.win?.setOnTop(isChecked),
    }
    const fullScreenKey = this.isMac ? 'Control+Command+F' : 'F11'
    const window = [standard(t('toggle_full_screen'), 'toggleFullScreen', fullScreenKey), onTop]
    return submenu(t('view'), grouped(page, zoom, window))
  }

  private windowMenu(): MenuItem {
    const t = (name: string): string => this.t(`application.window.${name}`)
    const sizes = [
      standard(t('minimize'), 'minimise', this.isMac ? 'CommandOrControl+M' : undefined),
      standard(t('zoom'), 'zoom'),
    ]
    // On macOS closing stands in the File menu with the same keys, so here its place goes to
    // bringing the windows to the front.
    const items = this.isMac
      ? grouped(sizes, [standard(t('front'), 'front')])
      : [...sizes, standard(t('close'), 'close', 'CommandOrControl+W')]
    // The role tells the desktop which menu this is, whatever language its label is in. The help
    // menu does the same.
    return submenu(t('window'), items, 'window')
  }

  private helpMenu(): MenuItem {
    const { configuration, desktop, windowManager, cache, translator } = this.needs
    const { helpSite, storeAddress } = configuration
    const { mainWindow } = windowManager
    const t = (name: string): string => this.t(`application.help.${name}`)
    const open = (address: string) => (): void => void desktop.shell.openAddress(address)
    // Chinese pages lie at the root of the help site, those for any other locale under `en/`. The
    // address is used below just when a help site is configured.
    const help = `${helpSite}/${translator.locale === 'zh' ? '' : 'en/'}`
    // The files go first, so the page hears of the clearing after they are deleted and can't fill
    // itself from them again.
    const clearCache = async (): Promise<void> => {
      await cache.deleteFiles()
      mainWindow.send('clear')
    }
    // The first two items depend on the configuration: rating needs a store address, and without a
    // help site the page itself opens the help, provided that it handles the message.
    const common = [
      ...(storeAddress ? [action(t('appRate'), open(storeAddress))] : []),
      ...(helpSite
        ? [action(t('learn_more'), open(help))]
        : this.pageAction('open-help', t('learn_more'), () => mainWindow.openHelp())),
      ...this.pageAction('open-feedback', t('feedback'), () => mainWindow.openFeedback()),
      action(t('log'), () => void this.showLogs()),
      ...this.pageAction('clear', t('clearCache'), () => void clearCache()),
    ]
    // On macOS these are all in the application menu already, so the help menu adds them on the
    // other systems.
    const application = [
      this.aboutItem(),
      ...this.preferencesItems('application.app.preferences'),
      ...this.updateItems(),
    ]
    return submenu(t('help'), grouped(common, this.isMac ? [] : application), 'help')
  }

  /** What both the File menu and the tray menu begin with. */
  private openingItems(): readonly MenuItem[] {
    const { shared, windowManager } = this.needs
    const { mainWindow, trayWindow } = windowManager
    // Without keys `action` leaves the accelerator out altogether, so HarmonyOS shows none that
    // would not work.
    const keyOf = (key: string): string | undefined => (this.isOhos ? undefined : key)
    // Whether there is a tray window is asked at the moment of choosing. Without one, the main
    // window takes the note.
    const writeNote = (): void => (trayWindow.win ? trayWindow.show() : mainWindow.showWindow())
    return [
      action(this.t('tray.show'), writeNote, keyOf(shared.trayHotKey)),
      action(
        this.t('tray.open'),
        () => (this.isOhos ? mainWindow.toggleWindow() : mainWindow.showWindow()),
        keyOf(shared.openHotKey),
      ),
    ]
  }

  private updateItems(): readonly MenuItem[] {
    const open = (): void => this.needs.windowManager.mainWindow.showUpdateWindow()
    const label = this.t('application.app.check_version')
    // Two conditions must hold: this client has updates at all, and the page can show the window
    // for them.
    return hasUpdates(this.needs) ? this.pageAction('show-update-window', label, open) : []
  }

  /**
   * The request tells the window manager where the wish came from. The tray passes one, the File
   * menu none.
   */
  private agentMenuItems(request?: AgentWindowRequest): readonly MenuItem[] {
    const { shared, windowManager } = this.needs
    const open = (): void => windowManager.openAgentWindowFromMenu(request)
    // A disabled agent window gives an empty list, which callers spread into their menus without a
    // check.
    return windowManager.agentWindow.isEnabled ? [action(this.t('tray.agent'), open, shared.agentHotKey)] : []
  }

  /**
   * The key chooses the label alone, since tray and application menu word it differently. The
   * action and the shortcut are the same.
   */
  private preferencesItems(key: string): readonly MenuItem[] {
    const { shared, windowManager } = this.needs
    const open = (): void => windowManager.mainWindow.loadAccount()
    return this.pageAction('load-account', this.t(key), open, shared.settingHotKey)
  }

  /** What the page does on a message: no item before it handles that. */
  private pageAction(
    type: keyof MainEnvelopes,
    label: string,
    choose: () => void,
    accelerator?: string,
  ): readonly MenuItem[] {
    // Looked up while the menu is built: an item for a message that the page begins to handle
    // later appears with the next menu. The result is a list, so a missing item leaves no gap.
    const { handledMessages } = this.needs.windowManager.mainWindow
    return handledMessages.has(type) ? [action(label, choose, accelerator)] : []
  }

  private quitItem(key: string, accelerator?: string): MenuItem {
    return action(this.t(`application.${key}`), this.needs.quitInOrder, accelerator)
  }

  private async showLogs(): Promise<void> {
    const { configuration, desktop, translator } = this.needs
    const folder = getLogPath(configuration.userDataFolder)
    // False means that no file manager could show the file. The message below then names the
    // folder, so the user can still find it.
    if (await desktop.shell.showInFolder(join(folder, 'app.log'))) return
    await desktop.dialogs.showMessage({
      kind: 'info',
      message: translator.$t('hostBoxes.noFileManager'),
      detail: folder,
      buttons: [translator.$t('common.confirm')],
    })
  }

  private aboutItem(): MenuItem {
    return action(this.t('application.app.about'), () => void this.showAbout())
  }

  private async showAbout(): Promise<void> {
    const { configuration, desktop, store, translator } = this.needs
    // What the page was built as, once it has told.
    const version = store.get('appConfig.APP_VERSION', configuration.version, isText)
    const builtAt = store.get('appConfig.APP_BUILD_TIME', '', isText)
    // Exactly fourteen digits become their first eight, parted by hyphens in groups of four, two
    // and two. A text of any other form stays as it is.
    const date = builtAt.replace(/^(\d{4})(\d\d)(\d\d)\d{6}$/, '$1-$2-$3')
    // A client with a store address shows the mark `(mas)` right behind its version.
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
