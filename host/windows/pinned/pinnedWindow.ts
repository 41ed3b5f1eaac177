import type { HostCommands } from '@common/host/messages'
import type { HostBasics } from '../../basics'
import { EnhancedLogger } from '../../log/logging'
import type { DesktopWindow, Rectangle, Size } from '../../platform/desktop'
import { recoverPage } from '../pageRecovery'
import { clampToWorkArea } from '../placement'
import { CloseHandshake, type HandshakeNeeds } from './closeHandshake'
import { rememberedSize, SIZE_KEY, SMALLEST, windowHeight } from './pinSizes'

/** The deletion can be undone for a little less than this. */
const CLOSED_AFTER_DELETION = 4000
const SIZE_SAVED_AFTER = 300
/** A page that fails to ask for its window is shown all the same: it may show what went wrong. */
const SHOWN_AT_LAST_AFTER = 10_000

const log = new EnhancedLogger('app')

const textOf = ({ width, height }: Size): string => `${width} ${height}`

export interface Showing {
  /** Asked once the window could show. Without this leave it closes instead. */
  mayShow?: () => boolean
  /** Whether it takes the keys as it shows; left out, it does. */
  mayFocus?: () => boolean
  beforeShown?: () => void
  onShown?: (window: DesktopWindow) => void
}

/** One pinned window. It stays hidden until its page has laid the memo out and says how high that is. */
export class PinnedWindow {
  readonly closing: CloseHandshake
  /** Whether the page listens. */
  isReady = false
  /** In the place of the quick-note window, the memo's own height doesn't count at first. */
  keepsSizeOnFirstShow = false
  private showing: Showing | undefined
  /** Sizes that the host has set: any other one is the user's choice. */
  private readonly ownSizes = new Set<string>()
  private deletion: NodeJS.Timeout | undefined
  private savingSize: NodeJS.Timeout | undefined
  private showingAtLast: NodeJS.Timeout | undefined

  constructor(
    readonly win: DesktopWindow,
    slug: string,
    private readonly needs: HandshakeNeeds & Pick<HostBasics, 'store'>,
  ) {
    this.closing = new CloseHandshake(win, needs)
    this.ownSizes.add(textOf(win.state.bounds))
    win.on('state', ({ state: { bounds, isVisible, isMaximised, isFullScreen }, previous }) => {
      const isResized = textOf(bounds) !== textOf(previous.bounds) && !this.ownSizes.has(textOf(bounds))
      if (isResized && isVisible && !isMaximised && !isFullScreen) this.rememberSize(bounds)
    })
    win.on('page-failed', (failure) => log.error('[pinWindow] did-fail-load', failure))
    win.on('closed', () => [this.deletion, this.showingAtLast].forEach(clearTimeout))
    recoverPage(win, {
      beforeReload: () => {
        this.isReady = false
        this.setEditMinHeight(0)
      },
    })
    win.load(`kovra://./index.html/#/pin_window/${encodeURIComponent(slug)}`)
  }

  /** Whether its memo was asked for, and is not there yet. */
  get isOpening(): boolean {
    return this.showingAtLast !== undefined
  }

  awaitMemo(showing: Showing): void {
    this.showing = showing
    this.showingAtLast = setTimeout(() => this.show(), SHOWN_AT_LAST_AFTER)
  }

  show(): void {
    const { win, showing } = this
    clearTimeout(this.showingAtLast)
    clearTimeout(this.deletion)
    this.showingAtLast = this.deletion = this.showing = undefined
    if (showing?.mayShow?.() === false) return win.destroy()
    showing?.beforeShown?.()
    if (win.state.isMinimised) win.restore()
    if (showing?.mayFocus?.() === false) win.showInactive()
    else {
      win.show()
      win.focus()
    }
    showing?.onShown?.(win)
  }

  setBounds(bounds: Rectangle): void {
    this.ownSizes.add(textOf(bounds))
    this.win.setBounds(bounds)
  }

  fitMemo({ height, initial, grow, title }: HostCommands['show-memo-window']): void {
    const keepsSize = initial && (this.keepsSizeOnFirstShow || rememberedSize(this.needs))
    const wanted = windowHeight(this.needs, height)
    if (title) this.win.setTitle(title)
    if (initial) this.keepsSizeOnFirstShow = false
    if (!keepsSize) this.setHeight(grow ? Math.max(wanted, this.win.state.bounds.height) : wanted)
    if (this.isOpening) this.show()
  }

  setEditMinHeight(minHeight: number): void {
    const height = Math.max(SMALLEST.height, Math.round(minHeight))
    this.setHeight(Math.max(height, this.win.state.bounds.height))
    this.win.setMinimumSize({ width: SMALLEST.width, height })
  }

  /** Grows upwards where the screen ends: the editor's buttons must stay in reach. */
  private setHeight(height: number): void {
    const { bounds, isMaximised } = this.win.state
    if (height === bounds.height || isMaximised) return
    const fitting = clampToWorkArea(this.needs.desktop, { ...bounds, height })
    this.setBounds({ ...bounds, y: fitting.y, height: fitting.height })
  }

  private rememberSize({ width, height }: Size): void {
    // At the edge of the screen some desktops give it half of that: dragged away, it goes back to one of these.
    this.ownSizes.clear()
    clearTimeout(this.savingSize)
    this.savingSize = setTimeout(() => this.needs.store.set(SIZE_KEY, { width, height }), SIZE_SAVED_AFTER)
  }

  onMemoDeleted(): void {
    if (this.deletion) return
    log.info('[pinWindow] memo deleted, hiding')
    this.win.hide()
    this.deletion = setTimeout(() => this.win.destroy(), CLOSED_AFTER_DELETION)
  }

  onMemoDeleteUndone(): void {
    if (!this.deletion) return
    log.info('[pinWindow] delete undone, showing again')
    clearTimeout(this.deletion)
    this.deletion = undefined
    this.win.showInactive()
  }
}
