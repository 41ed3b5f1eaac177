/**
 * Hiding the application on macOS. The system would leave windows that stay on top or fill the screen where they
 * are, so the host hides each itself, and later shows exactly those again.
 */
import type { HostBasics } from '../basics'
import { EnhancedLogger } from '../log/logging'
import type { DesktopWindow } from '../platform/desktop'
import type { DesktopMac, PressedKey } from '../platform/mac'
import { hideAfterFullScreen } from '../windows/visibility'

const log = new EnhancedLogger('app')

const isHideShortcut = ({ key, isRepeat, modifiers }: PressedKey): boolean =>
  !isRepeat && key.toLowerCase() === 'h' && modifiers.join() === 'command'

export class ApplicationHiding {
  private hidden: { windows: readonly DesktopWindow[]; front: DesktopWindow | undefined } | null = null

  constructor(
    private readonly mac: DesktopMac,
    private readonly shared: HostBasics['shared'],
  ) {
    mac.onKeyDown((key) => {
      if (isHideShortcut(key)) this.hideMacApplication()
      return isHideShortcut(key)
    })
    mac.onActiveChange((isActive) => {
      if (isActive && !mac.isHidden) this.restoreWindowsAfterMacHide()
      else if (!isActive && mac.isHidden) this.orderOutWindowsForMacHide()
    })
  }

  private hideMacApplication(): void {
    if (this.shared.isAppQuitting) return
    this.orderOutWindowsForMacHide()
    if (!this.mac.isHidden) this.mac.hideApplication()
  }

  private orderOutWindowsForMacHide(): void {
    const windows = this.mac.windows().filter(({ state }) => state.isVisible && !state.isMinimised)
    if (this.hidden || windows.length === 0) return
    const front =
      windows.findLast(({ state }) => state.isFocused) ?? windows.find(({ role }) => role === 'main')
    const hidden = (this.hidden = { windows, front })
    log.info('mac app hide orderOut', windows.map(({ id }) => id).join(','))
    // The user may be back before a window has left the full screen.
    for (const window of windows) hideAfterFullScreen(window, () => this.hidden === hidden)
  }

  restoreWindowsAfterMacHide(): void {
    if (!this.hidden) return
    const { windows, front } = this.hidden
    this.hidden = null
    for (const window of windows) if (window !== front && !window.state.isVisible) window.showInactive()
    if (front && !front.state.isVisible) front.show()
  }
}
