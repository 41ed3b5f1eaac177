import type { HostPushes } from '@common/host/messages'
import type { LinkOpener } from '../app/links'
import type { IpcHub } from '../channels/ipcHub'
import type { PageContextMenu } from '../menus/pageContextMenu'
import type { Desktop, DesktopWindow, WindowOptions } from '../platform/desktop'
import { applyWindowBackground, windowBackgroundColor, type EffectiveTheme } from './background'

interface PageWindowsNeeds {
  desktop: Desktop
  ipcHub: IpcHub
  links: LinkOpener
  contextMenu: PageContextMenu
}

/** The windows that show a page of the application, with all that every such page is offered. */
export class PageWindows {
  private readonly windows = new Set<DesktopWindow>()

  constructor(private readonly needs: PageWindowsNeeds) {}

  open(options: Omit<WindowOptions, 'background'>): DesktopWindow {
    const { desktop, ipcHub, links, contextMenu } = this.needs
    const background = windowBackgroundColor(desktop.theme.isDark ? 'dark' : 'light')
    const window = desktop.createWindow({ ...options, background })
    this.windows.add(window)
    window.on('closed', () => this.windows.delete(window))
    window.on('link', ({ address }) => void links.open(address, window))
    window.on('context-menu', (context) => contextMenu.open(window, context))
    ipcHub.listenTo(window)
    return window
  }

  tellAll<Channel extends keyof HostPushes>(channel: Channel, message: HostPushes[Channel]): void {
    for (const window of this.windows) window.send(channel, message)
  }

  darkModeToggle(theme: EffectiveTheme): void {
    for (const window of this.windows) applyWindowBackground(window, theme)
  }
}
