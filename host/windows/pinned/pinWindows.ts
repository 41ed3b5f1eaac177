/**
 * The windows of memos that are pinned to the desktop, one for each memo. Once the user has pinned any, a spare
 * window waits with its page loaded, so that the next one is there at once. All share one process.
 */
import type { PinRequest } from '@common/host/windowMessages'
import { WARM_SLUG } from '@common/pages/windowRoutes'
import type { HostBasics } from '../../basics'
import { EnhancedLogger } from '../../log/logging'
import type { DesktopWindow, Rectangle } from '../../platform/desktop'
import type { MainWindowController } from '../mainWindow'
import type { PageWindows } from '../pageWindows'
import { clampToWorkArea } from '../placement'
import type { WindowRegistry } from '../windowRegistry'
import { PinnedWindow, type Showing } from './pinnedWindow'
import { initialBounds, SMALLEST } from './pinSizes'

const WARM_AFTER_SIGN_IN = 8000
const WARM_AFTER_PIN = 1500

const log = new EnhancedLogger('app')

interface PinNeeds extends Omit<HostBasics, 'configuration'> {
  pageWindows: PageWindows
  registry: WindowRegistry
  mainWindow: MainWindowController
}

interface PinWindowRequest extends PinRequest, Showing {
  /** Taken over exactly, from the quick-note window. */
  bounds?: Rectangle
}

export class PinWindowController {
  private readonly windows = new Map<DesktopWindow, PinnedWindow>()
  private warm: PinnedWindow | null = null
  private warming: { timer: NodeJS.Timeout; delay: number } | null = null

  constructor(private readonly needs: PinNeeds) {}

  of(window: DesktopWindow): PinnedWindow | undefined {
    return this.windows.get(window)
  }

  /** Brings the memo's window forward, or opens one. */
  pin(request: PinWindowRequest): void {
    const { desktop, registry, mainWindow } = this.needs
    const { slug, localSlug = slug, bounds, onShown } = request
    const record = registry.getWindowBySlug(slug) ?? registry.getWindowBySlug(localSlug)
    const pinned = record && this.of(record.win)
    if (pinned) {
      if (bounds) pinned.setBounds(bounds)
      if (!pinned.isOpening) pinned.show()
      onShown?.(pinned.win)
    } else if (desktop.system === 'ohos' && !mainWindow.win) {
      log.error('pin-memo-to-desk failed, fallback to main window')
      mainWindow.openMemo(slug)
    } else this.createWindow(request)
  }

  private createWindow(request: PinWindowRequest): void {
    const { desktop, store, registry } = this.needs
    const { slug, bounds: given } = request
    const bounds = given
      ? clampToWorkArea(desktop, given)
      : initialBounds(this.needs, request, registry.allWindows.size)
    store.set('pinWindowUsed', true)
    const warm = this.takeWarmWindow()
    warm?.setBounds(bounds)
    warm?.win.send('pin-window-messages', { type: 'open', slug })
    const pinned = warm ?? this.open(slug, bounds)
    pinned.keepsSizeOnFirstShow = given !== undefined
    pinned.awaitMemo(request)
    registry.addWindow({ win: pinned.win, slug, height: bounds.height })
    this.scheduleWarmUp(WARM_AFTER_PIN)
  }

  private open(slug: string, bounds: Partial<Rectangle>): PinnedWindow {
    const { desktop, mainWindow, pageWindows } = this.needs
    const parent = desktop.system === 'ohos' && mainWindow.win
    const neighbour = [...this.windows.keys()].find(({ isClosed }) => !isClosed)
    const win = pageWindows.open({
      role: 'pinned-memo',
      title: 'kovra',
      bounds,
      minimumSize: SMALLEST,
      hasFrame: false,
      buttonsAt: { x: 10, y: 10 },
      // It reads its memo, and hears that a deletion was undone, while it is hidden.
      worksWhileHidden: true,
      ...(neighbour && { sharesProcessWith: neighbour }),
      ...(parent && { parent }),
    })
    const pinned = new PinnedWindow(win, slug, this.needs)
    this.windows.set(win, pinned)
    win.on('closed', () => {
      this.windows.delete(win)
      if (this.warm === pinned) this.warm = null
    })
    return pinned
  }

  onSignIn(): void {
    if (this.needs.store.get('pinWindowUsed') === true) this.scheduleWarmUp(WARM_AFTER_SIGN_IN)
  }

  /** No window may go on showing the memo of a user who is gone. Nobody is asked: an edit is kept as a draft. */
  closeAll(): void {
    clearTimeout(this.warming?.timer)
    this.warming = this.warm = null
    for (const win of this.windows.keys()) win.destroy()
  }

  private scheduleWarmUp(delay: number): void {
    if (this.needs.desktop.system === 'ohos' || (this.warming && this.warming.delay <= delay)) return
    clearTimeout(this.warming?.timer)
    const timer = setTimeout(() => {
      this.warming = null
      if (!this.needs.shared.isAppQuitting) this.warm ??= this.open(WARM_SLUG, SMALLEST)
    }, delay)
    this.warming = { timer, delay }
  }

  private takeWarmWindow(): PinnedWindow | null {
    const { warm } = this
    if (!warm?.isReady || warm.win.isClosed) return null
    this.warm = null
    return warm
  }
}
