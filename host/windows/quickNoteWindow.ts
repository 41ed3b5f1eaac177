/**
 * The quick-note window: a memo written without leaving another program. It is made once somebody is
 * signed in, and from then on only hidden and shown, so that it is there at once.
 *
 * Its page stores the memo in the database that all windows share, so a note needs neither this process
 * nor the main page to be safe.
 */
import type { DetachedDraft } from '@common/host/messages'
import type { HostBasics } from '../basics'
import { EnhancedLogger } from '../log/logging'
import type { DesktopWindow, Rectangle } from '../platform/desktop'
import type { MainWindowController } from './mainWindow'
import { recoverPage } from './pageRecovery'
import type { PageWindows } from './pageWindows'
import { clampToWorkArea, ensureVisibleBounds, isWithinReach, primaryOf } from './placement'
import { showBesideMainWindow } from './quickNoteOhos'
import { isInSight, onVisibility } from './visibility'
import { WindowPlace } from './windowPlace'
import { windowTransfer } from './windowTransfer'

const PLACE_KEY = 'trayWindowState.bounds'
/** How far the window begins left of the icon. */
const ICON_OFFSET = 170
const SMALLEST = { width: 380, height: 400 }
const TALLEST_SHARE = 0.85
/** How far below the top edge the text begins. */
const FIRST_LINE = 60
/** Who begins the next note later than this has seen that a memo stands there. */
const KEEPS_KEYS_MS = 2500
/** A memo that was sent is stored by then. */
const STORED_WITHIN_MS = 500
/** So long a letter may be on its way from the page to us. */
const LATE_LETTER_MS = 300
/** The main page loads first: nobody writes a quick note in the first moment. */
const CREATED_AFTER = 1000

const log = new EnhancedLogger('tray')

interface QuickNoteNeeds extends Pick<HostBasics, 'desktop' | 'store' | 'translator'> {
  pageWindows: PageWindows
  mainWindow: MainWindowController
}

export class TrayWindowController {
  win: DesktopWindow | null = null
  /** Its user writes the next note already, when the last one is stored. */
  isUnsaved = false
  /** The last memo is stored, and about to show in the place of this window. */
  isMemoComing = false
  /** When the text last left the editor, to be stored as a rule. */
  private emptiedAt = 0
  private readonly place: WindowPlace
  private creating: NodeJS.Timeout | undefined
  /** Whether the page can take what is typed. Until then the window stays away, and the keys with it. */
  private isReady = false
  private isWanted = false
  private isPinned = false
  /** It was opened where a memo is kept on top, and lies over that while somebody writes. */
  private isLifted = false
  /** The height that the user gave the window, while a long text makes it taller. */
  private ownHeight: number | null = null
  /** The stored memo that takes the place of this window, as long as a word may still be meant for the next note. */
  private successor: { memo: DesktopWindow; timer: NodeJS.Timeout } | null = null
  /** Heights that the text has asked for: any other one is the user's choice. */
  private readonly textHeights = new Set<number>()

  constructor(private readonly needs: QuickNoteNeeds) {
    const ownBounds = ({ state }: DesktopWindow): Rectangle => ({
      ...state.bounds,
      height: this.ownHeight ?? state.bounds.height,
    })
    this.place = new WindowPlace(needs.desktop, needs.store, PLACE_KEY, SMALLEST, ownBounds)
    needs.desktop.onDisplaysChange(() => this.comeWithinReach())
  }

  private get isOhos(): boolean {
    return this.needs.desktop.system === 'ohos'
  }

  /** For the task switcher: the window has no frame. */
  private get title(): string {
    return `kovra - ${this.needs.translator.$t('electron.menu.tray.show')}`
  }

  private get belongsOnTop(): boolean {
    return this.isPinned || (this.isLifted && !!this.win?.state.isFocused)
  }

  private get tallest(): number {
    return Math.round(primaryOf(this.needs.desktop.displays()).bounds.height * TALLEST_SHARE)
  }

  createSoon(): void {
    if (!this.win) this.creating ??= setTimeout(() => this.createWindow(), CREATED_AFTER)
  }

  private createWindow(): DesktopWindow {
    clearTimeout(this.creating)
    this.creating = undefined
    if (this.win) return this.win
    const { pageWindows, mainWindow } = this.needs
    const parent = this.isOhos && mainWindow.win
    const win = pageWindows.open({
      role: 'quick-note',
      title: this.title,
      bounds: this.firstBounds(),
      minimumSize: SMALLEST,
      maximumHeight: this.tallest,
      hasFrame: false,
      buttonsAt: { x: 10, y: 10 },
      worksWhileHidden: true,
      ...(parent && { parent }),
    })
    this.win = win
    this.isReady = this.isPinned = this.isUnsaved = false
    this.place.follow(win)
    win.on('close-request', () => this.hide())
    win.on('closed', () => {
      if (this.win === win) this.win = null
    })
    win.on('state', ({ state, previous }) => {
      if (!this.textHeights.has(state.bounds.height)) this.ownHeight = null
      if (state.isFocused === previous.isFocused) return
      // A window that was just hidden may lose the keys once more after it has come back.
      this.keepOnTop(this.belongsOnTop)
      if (state.isFocused) return
      // Whoever moves the memo would find this window behind it.
      if (state.isVisible) this.giveWay()
    })
    onVisibility(win, {
      shown() {
        const { width, height } = win.state.bounds
        log.info('trayWindow show', width, height)
        win.send('tray-process-messages', { type: 'show' })
      },
    })
    recoverPage(win, { beforeReload: () => this.forgetPage(), giveUp: () => this.remove() })
    // A page that has lost its database loads itself anew.
    win.on('page-started', () => this.forgetPage())
    win.load('kovra://./index.html/#/tray')
    return win
  }

  private forgetPage(): void {
    this.isReady = this.isUnsaved = false
    // A page starts unpinned.
    this.pinWindow(false)
  }

  /** On macOS the window hangs below the tray icon until the user moves it. */
  private firstBounds(): Rectangle {
    const { desktop, store } = this.needs
    const icon = desktop.system === 'mac' && !store.get(PLACE_KEY) ? desktop.tray.bounds() : null
    const bounds = this.place.read()
    return icon ? clampToWorkArea(desktop, { ...bounds, x: icon.x - ICON_OFFSET, y: icon.y }) : bounds
  }

  /** Nothing of a user who is gone may stay: neither the window nor what is written in it. */
  remove(): void {
    clearTimeout(this.creating)
    this.forgetSuccessor()
    this.creating = undefined
    this.isWanted = false
    this.win?.destroy()
    this.win = null
  }

  // Shown and hidden

  toggle(): void {
    this.leave()
    // A window behind others comes forward first.
    if (!this.win || !isInSight(this.win.state) || !this.win.state.isFocused) this.show()
    // Its user has just sent a memo: they want to write the next one, and begin it here.
    else if (this.isMemoComing || Date.now() - this.emptiedAt < STORED_WITHIN_MS) this.setUnsaved(true)
    else this.hide()
  }

  /** The page shows its editor. */
  onPageReady(): void {
    this.isReady = true
    if (this.isWanted) this.show()
  }

  show(): void {
    this.leave()
    const win = this.createWindow()
    this.isWanted = !this.isReady
    if (this.isWanted) return
    win.setTitle(this.title)
    if (this.isOhos) return showBesideMainWindow(win, this.needs.mainWindow)
    if (win.state.isMinimised) win.restore()
    const { x, y, width } = win.state.bounds
    this.isLifted = this.needs.pageWindows.isCovered({ x: x + width / 2, y: y + FIRST_LINE }, win)
    this.keepOnTop(this.isPinned || this.isLifted)
    win.show()
    win.focus()
  }

  /** A window that is in sight stays where it is. */
  showAt(place: Partial<Rectangle> | undefined): void {
    this.leave()
    const win = this.createWindow()
    if (place && !isInSight(win.state)) {
      const { x, y, width, height } = { ...win.state.bounds, ...place }
      const size = { width: Math.max(width, SMALLEST.width), height: Math.max(height, SMALLEST.height) }
      win.setBounds(clampToWorkArea(this.needs.desktop, { x, y, ...size }))
    }
    this.show()
  }

  hide(): void {
    if (!this.win) return
    // To its user the two are one window.
    this.forgetSuccessor()?.destroy()
    this.isMemoComing = false
    this.place.save(this.win)
    if (this.isOhos && !this.isPinned) this.win.setOnTop(false)
    this.win.hide()
  }

  /** For its memo, which is about to show in its place: GNOME announces a new window that lies below another. */
  comeDown(): void {
    if (!this.isLifted) this.keepOnTop(false)
  }

  /** GNOME raises each window that it is told to keep on top no longer, even if it didn't. */
  private keepOnTop(isOnTop: boolean): void {
    if (!this.isOhos && this.win?.state.isOnTop !== isOnTop) this.win?.setOnTop(isOnTop)
  }

  pinWindow(isOnTop: boolean): void {
    this.isPinned = isOnTop
    this.win?.setOnTop(this.belongsOnTop)
  }

  /** The display may be gone on which the window stood. */
  private comeWithinReach(): void {
    const { desktop } = this.needs
    if (this.win && !isWithinReach(desktop, this.win.state.bounds))
      this.win.setBounds(ensureVisibleBounds(desktop, this.win.state.bounds))
  }

  /**
   * Makes room for the text, downwards as far as the display goes. The window gets no smaller than the user
   * has made it, and returns to that once the text is gone.
   */
  resizeTrayWindow(textHeight: number): void {
    if (!this.win) return
    const { desktop } = this.needs
    const { bounds } = this.win.state
    const own = this.ownHeight ?? bounds.height
    const wanted = Math.min(Math.round(textHeight), this.tallest)
    const fitting = clampToWorkArea(desktop, { ...bounds, height: wanted })
    const height = Math.max(own, fitting.y + fitting.height - bounds.y)
    if (height === bounds.height) return
    this.ownHeight = own
    this.textHeights.add(own).add(height)
    this.win.setBounds({ height })
  }

  // Notes

  setUnsaved(isUnsaved: boolean): void {
    this.isUnsaved = isUnsaved
    this.isMemoComing = false
    this.emptiedAt = isUnsaved ? 0 : Date.now()
    const memo = isUnsaved && this.forgetSuccessor()
    if (!memo) return
    memo.destroy()
    this.show()
  }

  /** The stored memo shows in the place of this window, which keeps the keys for a moment: no word may go astray. */
  giveWayTo(memo: DesktopWindow): void {
    this.isMemoComing = false
    this.successor = { memo, timer: setTimeout(() => this.giveWay(), KEEPS_KEYS_MS) }
    if (!this.win?.state.isFocused) this.giveWay()
  }

  private giveWay(): void {
    const memo = this.successor?.memo
    if (!memo) return
    this.leave()
    this.successor = { memo, timer: setTimeout(() => this.forgetSuccessor(), LATE_LETTER_MS) }
  }

  private leave(): void {
    const memo = this.forgetSuccessor()
    if (!memo) return
    // The user may be back in another program.
    const hasKeys = this.win?.state.isFocused
    this.hideTrayWindowAfterPublish()
    // Below a memo that is kept on top, nobody would see it, nor what they type into it.
    if (this.isLifted) memo.destroy()
    else if (hasKeys) memo.focus()
  }

  private forgetSuccessor(): DesktopWindow | undefined {
    const { memo, timer } = this.successor ?? {}
    clearTimeout(timer)
    this.successor = null
    return memo
  }

  /** The memo is stored: the next one begins in a window of the user's own size. */
  hideTrayWindowAfterPublish(): void {
    this.hide()
    if (this.ownHeight !== null) this.win?.setBounds({ height: this.ownHeight })
  }

  /** Answers whether the window has taken the text: only then may the main window let go of it. */
  async openNewNoteWithDraft({ anchor, ...draft }: DetachedDraft): Promise<boolean> {
    this.showAt(anchor)
    return windowTransfer(this.win, 'memo-draft', draft)
  }
}
