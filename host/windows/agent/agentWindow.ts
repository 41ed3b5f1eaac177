/**
 * The agent's own window. It is made in advance once the agent is switched on, and from then on only hidden and
 * shown. What it is asked to show waits until its page listens. Theme, font, keys and user reach the page through
 * the storage that all windows share.
 */
import type { AgentEnvelope, AgentWindowRequest } from '@common/host/windowMessages'
import { UntilReady } from '../../app/untilReady'
import type { HostBasics } from '../../basics'
import { EnhancedLogger } from '../../log/logging'
import type { DesktopWindow, Rectangle, Size } from '../../platform/desktop'
import type { MainWindowController } from '../mainWindow'
import { recoverPage } from '../pageRecovery'
import type { PageWindows } from '../pageWindows'
import { centreOnPrimary, clampToWorkArea, ensureVisibleBounds, isRectangle } from '../placement'
import { isInSight } from '../visibility'
import { WindowPlace } from '../windowPlace'
import { windowTransfer } from '../windowTransfer'

const PLACE_KEY = 'agentWindowState.bounds'
const ON_TOP_KEY = 'agentWindowState.isAlwaysOnTop'
const DEFAULT_SIZE: Size = { width: 400, height: 640 }
const SMALLEST: Size = { width: 380, height: 420 }
const PRELOADED_AFTER = 5000

const log = new EnhancedLogger('app')

interface AgentNeeds extends Pick<HostBasics, 'desktop' | 'shared' | 'store'> {
  pageWindows: PageWindows
  mainWindow: MainWindowController
  trayWindow: { readonly win: DesktopWindow | null }
}

export class AgentWindowController {
  private win: DesktopWindow | null = null
  private messages = new UntilReady<AgentEnvelope>()
  private isRendered = false
  private showsWhenRendered = false
  private everShown = false
  private followsLastSession = true
  private preloading: NodeJS.Timeout | undefined
  private readonly place: WindowPlace

  constructor(private readonly needs: AgentNeeds) {
    this.place = new WindowPlace(needs.desktop, needs.store, PLACE_KEY, DEFAULT_SIZE)
  }

  /** Whether the user has the agent switched on. */
  get isEnabled(): boolean {
    return this.needs.store.get('agentFeatureEnabled') === true
  }

  get isOpen(): boolean {
    return this.win?.state.isVisible ?? false
  }

  get isInFront(): boolean {
    return this.win !== null && isInSight(this.win.state) && this.win.state.isFocused
  }

  toggle(request: AgentWindowRequest): void {
    if (this.isInFront) this.hide()
    else this.show(request)
  }

  /** Its conversations quote memos: while the client is locked, the lock screen comes in its place. */
  show(request: AgentWindowRequest = {}, isTransfer = false): void {
    if (this.needs.shared.isLocked) return this.needs.mainWindow.showWindow()
    const sessionId = request.sessionId?.trim()
    const memoUrls = request.memoUrls?.filter(Boolean)
    const win = this.win ?? this.createWindow()
    this.followsLastSession = !isTransfer && !sessionId && !request.insightId
    if (!this.everShown) win.setBounds(this.getInitialBounds(request))
    if (this.isRendered) this.reveal(win)
    else this.showsWhenRendered = true
    if (memoUrls?.length) this.messages.deliver({ type: 'queue-memo-references', data: memoUrls })
    if (request.prompt?.trim()) this.messages.deliver({ type: 'queue-prompt', data: request.prompt })
    if (sessionId) this.messages.deliver({ type: 'open-session', data: sessionId })
    if (request.insightId) this.messages.deliver({ type: 'open-insight', data: request.insightId })
  }

  /** Answers whether the page has taken the unsent chat: only then may the panel let go of it. */
  transfer(chat: Pick<AgentWindowRequest, 'anchor'>): Promise<boolean> {
    this.show({ anchor: chat.anchor }, true)
    return windowTransfer(this.win, 'agent-draft', chat, () => this.messages.isReady)
  }

  private reveal(win: DesktopWindow): void {
    this.showsWhenRendered = false
    this.everShown = true
    if (win.state.isMinimised) win.restore()
    win.show()
    win.focus()
    this.messages.deliver({ type: 'show', data: { followLastSession: this.followsLastSession } })
    this.followsLastSession = true
    this.notifyMainWindowState()
  }

  hide(): void {
    this.showsWhenRendered = false
    this.savePlace()
    this.win?.hide()
    this.notifyMainWindowState()
  }

  /** Nothing of a user who is gone may stay. */
  destroy(): void {
    clearTimeout(this.preloading)
    this.preloading = undefined
    this.savePlace()
    this.win?.destroy()
    this.forget()
  }

  setAlwaysOnTop(isOn: boolean): void {
    this.win?.setOnTop(isOn)
    this.needs.store.set(ON_TOP_KEY, isOn)
    this.messages.deliver({ type: 'state', data: { pinned: isOn } })
  }

  notifyMainWindowState(): void {
    this.needs.mainWindow.send('agent-window-state', { open: this.isOpen })
  }

  schedulePreload(): void {
    if (this.needs.desktop.system === 'ohos' || this.win) return
    this.preloading ??= setTimeout(() => {
      this.preloading = undefined
      if (!this.win && this.isEnabled && !this.needs.shared.isAppQuitting) this.createWindow()
    }, PRELOADED_AFTER)
  }

  // What the page tells

  onRendered(): void {
    this.isRendered = true
    if (this.win && this.showsWhenRendered) this.reveal(this.win)
  }

  markReady(win: DesktopWindow): void {
    let wasToldToShow = false
    const send = (envelope: AgentEnvelope): void => {
      wasToldToShow ||= envelope.type === 'show'
      win.send('agent-window-messages', envelope)
    }
    send({ type: 'state', data: { pinned: win.state.isOnTop } })
    this.messages.setConsumer(send)
    // A page that has started anew in the open window.
    if (this.isOpen && !wasToldToShow) send({ type: 'show', data: { followLastSession: true } })
  }

  private createWindow(): DesktopWindow {
    const { desktop, mainWindow, pageWindows, shared, store, trayWindow } = this.needs
    const parent = desktop.system === 'ohos' ? mainWindow.win : undefined
    if (parent === null) throw new Error('HarmonyOS subWindow requires main window parent')
    const win = pageWindows.open({
      role: 'agent',
      title: 'kovra - Agent',
      bounds: this.getInitialBounds({}),
      minimumSize: SMALLEST,
      hasFrame: false,
      isOnTop: store.get(ON_TOP_KEY) === true,
      // Both wait hidden for most of the day: a process for each would cost twice the memory.
      ...(trayWindow.win && { sharesProcessWith: trayWindow.win }),
      ...(parent && { parent }),
    })
    log.info('[agentWindow] createWindow', win.state.bounds)
    this.win = win
    this.place.follow(win)
    win.on('close-request', () => (shared.isAppQuitting ? this.destroy() : this.hide()))
    win.on('closed', () => this.win === win && this.forget())
    win.on('page-failed', (failure) => log.error('[agentWindow] did-fail-load', failure))
    recoverPage(win, { beforeReload: () => this.messages.clearConsumer() })
    win.load('kovra://./index.html/#/agent_window')
    return win
  }

  private forget(): void {
    if (!this.win) return
    this.win = null
    this.messages = new UntilReady()
    this.isRendered = this.showsWhenRendered = this.everShown = false
    this.notifyMainWindowState()
  }

  /** A window that nobody has seen has no place worth remembering. */
  private savePlace(): void {
    if (this.win && this.everShown) this.place.save(this.win)
  }

  /** Where it last stood; the first time, in the place of the panel or below the tray icon. */
  private getInitialBounds({ anchor, fromTray }: AgentWindowRequest): Rectangle {
    const { desktop, store } = this.needs
    const saved = store.get(PLACE_KEY)
    if (isRectangle(saved))
      return ensureVisibleBounds(desktop, {
        x: saved.x,
        y: saved.y,
        width: Math.max(SMALLEST.width, Math.round(saved.width)),
        height: Math.max(SMALLEST.height, Math.round(saved.height)),
      })
    const { width, height } = DEFAULT_SIZE
    if (anchor) {
      const [right, bottom] = [anchor.x + (anchor.width ?? 0), anchor.y + (anchor.height ?? 0)]
      return clampToWorkArea(desktop, { x: right - width, y: bottom - height, width, height })
    }
    const icon = fromTray && desktop.system === 'mac' && desktop.tray.bounds()
    if (!icon) return centreOnPrimary(desktop, DEFAULT_SIZE)
    const x = Math.round(icon.x + icon.width / 2 - width / 2)
    return ensureVisibleBounds(desktop, { x, y: Math.round(icon.y + icon.height), width, height })
  }
}
