/**
 * Puts the host together and leads it through its life:
 *
 *   constructed (settings read, channels served) -> initApp (windows open) -> quitting -> ended
 *
 * A later window, menu entry or service becomes a member here and takes what it needs from the others.
 */
import { cpus, homedir, release, totalmem, type } from 'node:os'
import { join } from 'node:path'
import { isText } from '@common/checks'
import { applicationChannels } from '../channels/application'
import { logChannels } from '../channels/logs'
import { preferenceChannels } from '../channels/preferences'
import { quickNoteChannels } from '../channels/quickNote'
import { IpcHub } from '../channels/ipcHub'
import type { HostConfiguration } from '../configuration'
import { folderNames } from '../folders'
import { EnhancedLogger } from '../log/logging'
import { AppMenuManager } from '../menus/appMenu'
import { PageContextMenu } from '../menus/pageContextMenu'
import type { Desktop } from '../platform/desktop'
import type { BootRecovery } from '../recovery/bootState'
import { handleAppScheme } from '../session/appScheme'
import { CacheManager } from '../session/imageCache'
import { hostFetch, logProxyPolicyEvent } from '../session/proxy'
import { WebSession } from '../session/webSession'
import { StoreManager } from '../settings'
import { ShortcutsManager } from '../shortcuts'
import { Translator } from '../translator'
import { transferChannels } from '../windows/windowTransfer'
import { WindowManager } from '../windows/windowManager'
import { AppEvents } from './appEvents'
import { LinkOpener } from './links'
import { PerformanceMonitor } from './performanceMonitor'
import type { Program } from './program'
import { createSharedObject, type SharedObject } from './sharedObject'
import { AppTray } from './tray'
import { UntilReady } from './untilReady'

const log = new EnhancedLogger('app')

export interface AppManagerOptions {
  desktop: Desktop
  configuration: HostConfiguration
  boot: BootRecovery
  program: Program
  /** The system has started the client with the session of the user, who wants to see nothing of it yet. */
  isLoginStart?: boolean
}

export class AppManager {
  readonly desktop: Desktop
  readonly configuration: HostConfiguration
  readonly boot: BootRecovery
  readonly isLoginStart: boolean
  readonly performanceMonitor = new PerformanceMonitor()
  readonly shared: SharedObject
  readonly store: StoreManager
  readonly translator: Translator
  readonly ipcHub = new IpcHub(new EnhancedLogger('message'))
  /** Links that arrive while the main page still starts. */
  readonly deepLinks = new UntilReady<string>()
  readonly links: LinkOpener
  readonly cache: CacheManager
  readonly webSession: WebSession
  readonly contextMenu: PageContextMenu
  readonly windowManager: WindowManager
  readonly menuManager: AppMenuManager
  readonly shortcutsManager: ShortcutsManager
  readonly tray: AppTray
  readonly events: AppEvents

  constructor({ desktop, configuration, boot, program, isLoginStart = false }: AppManagerOptions) {
    const { userDataFolder, page } = configuration
    this.desktop = desktop
    this.configuration = configuration
    this.boot = boot
    this.isLoginStart = isLoginStart
    this.shared = createSharedObject(desktop.system)
    this.store = new StoreManager(join(userDataFolder, 'config.json'))
    this.translator = new Translator(this.store)
    this.links = new LinkOpener(desktop, this.translator, (link) => this.events.openLinks([link]))
    this.cache = new CacheManager({
      cachePath: join(userDataFolder, folderNames.images),
      attachmentPlaces: [`${page.serviceAddress}/files/`],
      fetchPicture: (address) => hostFetch(address, this.shared.disableSystemProxy),
      share: (changes) => desktop.share(changes),
      announce: (picture) => this.windowManager.mainWindow.send('cacheImage', picture),
    })
    this.webSession = new WebSession(desktop.session, this.store, this.cache)
    this.contextMenu = new PageContextMenu(this)
    this.windowManager = new WindowManager(this)
    this.menuManager = new AppMenuManager(this)
    this.shortcutsManager = new ShortcutsManager(this)
    this.tray = new AppTray(this)
    this.events = new AppEvents(this, program)
    this.ipcHub.register(
      applicationChannels(this),
      preferenceChannels(this),
      quickNoteChannels(this),
      logChannels(userDataFolder),
      transferChannels,
    )
  }

  /** Opens the windows as early as it can: the rest happens while their pages load. */
  async initApp(): Promise<void> {
    const { configuration, desktop, performanceMonitor, shared } = this
    performanceMonitor.logPerformance('App initialization started')
    this.translator.init()
    performanceMonitor.logPerformance('Translator initialized')
    shared.disableSystemProxy = this.webSession.getDisableSystemProxySetting()
    logProxyPolicyEvent('startup:init', shared.disableSystemProxy)
    this.followTheme()
    desktop.share({ isStoreBuild: configuration.storeAddress !== null })
    desktop.session.serve('kovra', handleAppScheme(configuration, desktop.system))
    desktop.session.serve('item', this.cache.serve)
    this.windowManager.createAllWindows()
    performanceMonitor.logPerformance('Windows created')
    // The menus show the keys that the user has chosen.
    await this.shortcutsManager.init()
    performanceMonitor.logPerformance('Shortcuts initialized')
    this.setAppMenu()
    performanceMonitor.logPerformance('App menu set')
    await this.cache.init()
    performanceMonitor.logPerformance('Cache initialized')
    await this.webSession.init()
    performanceMonitor.logPerformance('WebSession initialized')
    await desktop.shell.openOwnLinks()
    performanceMonitor.logPerformance('App initialization completed')
    performanceMonitor.printPerformanceReport()
    logSystem(configuration.version)
  }

  setAppMenu(): void {
    this.desktop.setMenu(this.menuManager.applicationMenu())
  }

  languageChange(code: string): void {
    this.translator.changeLang(code)
    this.setAppMenu()
  }

  /** "auto" and any text but "light" and "dark" follow the system. */
  changeTheme(theme: string): void {
    this.store.set('theme', theme)
    this.applyTheme(theme)
  }

  private followTheme(): void {
    const { desktop, store, windowManager } = this
    this.applyTheme(store.get('theme', 'auto', isText))
    desktop.theme.onChange((isDark) => windowManager.darkModeToggle(isDark ? 'dark' : 'light'))
  }

  private applyTheme(theme: string): void {
    this.desktop.theme.setSource(theme === 'light' || theme === 'dark' ? theme : 'system')
    this.desktop.share({ theme })
  }
}

function logSystem(version: string): void {
  log.info('systemInfo', {
    os: `${type()} ${release()}`,
    app: version,
    arch: process.arch,
    cpuCores: cpus().length,
    totalMem: totalmem(),
    homeDir: homedir(),
  })
  log.info(
    `App launch. version: ${version}`,
    'platform:',
    process.platform,
    'arch:',
    process.arch,
    process.version,
  )
}
