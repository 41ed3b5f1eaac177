import type { AppManager } from '../app/appManager'
import type { DesktopWindow, WindowOptions } from '../platform/desktop'
import { applyWindowBackground, windowBackgroundColor, type EffectiveTheme } from './background'
import { MainWindowController } from './mainWindow'
import { TrayWindowController } from './quickNoteWindow'
import { WindowRegistry } from './windowRegistry'

/** Holds the controller of each kind of window. */
export class WindowManager {
  readonly registry: WindowRegistry
  readonly mainWindow: MainWindowController
  readonly trayWindow: TrayWindowController
  private readonly pageWindows = new Set<DesktopWindow>()

  constructor(private readonly app: AppManager) {
    this.registry = new WindowRegistry(app.store)
    this.mainWindow = new MainWindowController(app)
    this.trayWindow = new TrayWindowController(app)
  }

  createAllWindows(): void {
    this.mainWindow.showLoaderWindow()
  }

  /** Opens a window for a page of the application, with all that every such page is offered. */
  openPageWindow(options: Omit<WindowOptions, 'background'>): DesktopWindow {
    const { desktop, ipcHub, links, contextMenu } = this.app
    const background = windowBackgroundColor(desktop.theme.isDark ? 'dark' : 'light')
    const window = desktop.createWindow({ ...options, background })
    this.pageWindows.add(window)
    window.on('closed', () => this.pageWindows.delete(window))
    window.on('link', ({ address }) => void links.open(address, window))
    window.on('context-menu', (context) => contextMenu.open(window, context))
    ipcHub.listenTo(window)
    return window
  }

  darkModeToggle(theme: EffectiveTheme): void {
    for (const window of this.pageWindows) applyWindowBackground(window, theme)
  }
}
