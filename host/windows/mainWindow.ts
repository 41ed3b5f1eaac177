/**
 * The main window. A close request hides it unless the client is quitting; without a tray icon to bring it back, it is
 * minimised. Where the desktop knows no minimising either, or the user closes it once more, the client ends with the last
 * of its windows. Every message to its page starts here, and is dropped while there is no window.
 */
import type { HostPushes, HotkeyRecord, MainEnvelope, MainEnvelopes } from '@common/host/messages'
import type { HostBasics } from '../basics'
import { EnhancedLogger } from '../log/logging'
import { NetworkMonitor } from '../network/networkMonitor'
import { isReachable } from '../network/onlineCheck'
import type { DesktopWindow, Stop } from '../platform/desktop'
import { Listeners } from '../platform/listeners'
import { openAppleSignIn } from './appleSignIn'
import { FirstShow, type FirstShowNeeds } from './firstShow'
import type { PageWindows } from './pageWindows'
import { clampToWorkArea, ensureVisibleBounds, isWithinReach } from './placement'
import { protectSignIn, signInWithHuawei } from './ohosWindow'
import { hideAfterFullScreen, isInSight, onVisibility } from './visibility'
import { WindowPlace } from './windowPlace'

const DEFAULT_SIZE = { width: 960, height: 800 }
export const MINIMUM_SIZE = { width: 380, height: 260 }
const OHOS_TITLE = 'kovra青简笔记'
/** A second click within this time is the same click. */
const OHOS_TOGGLE_PAUSE = 400
/** A page process that dies so often in a minute will not recover. */
const CRASHES_BEFORE_GIVING_UP = 3
const CRASH_SPAN = 60_000

const log = new EnhancedLogger('app')

export interface MainWindowNeeds extends HostBasics, FirstShowNeeds {
  pageWindows: PageWindows
}

interface MainWindowEvents {
  /** The window was hidden or minimised. */
  left: void
  /** The page acts on other messages than before. */
  'handled-messages': void
  /** The window stays on top of others now, or no longer. */
  'on-top': void
  /** The page is left for another, loaded anew, or its process has died. Nothing that it said holds any longer. */
  'page-gone': void
  /** It dies again and again, and is not started any more. */
  'page-given-up': void
  /** The user has closed it where nothing brings it back, and no other window is in sight. */
  'last-closed': void
}

export class MainWindowController {
  win: DesktopWindow | null = null
  networkMonitor: NetworkMonitor | null = null
  /** What the page acts on: nothing before the user has signed in. */
  handledMessages: ReadonlySet<string> = new Set()
  /** What the page is to do once it handles that: the last of each kind. */
  private readonly waiting = new Map<keyof MainEnvelopes, MainEnvelope>()
  readonly firstShow: FirstShow
  private readonly place: WindowPlace
  private crashes: number[] = []
  /** How much each display enlarges everything. */
  private scales: readonly number[]
  private ohosToggledAt = 0
  /** The user has closed the window where nothing brings it back. */
  private isClosedForGood = false
  private readonly listeners = new Listeners<MainWindowEvents>()

  constructor(private readonly needs: MainWindowNeeds) {
    this.place = new WindowPlace(needs.desktop, needs.store, 'mainWindowState', DEFAULT_SIZE)
    this.firstShow = new FirstShow(needs, this.place, () =>
      this.sendOnceHandled('app-launch-with-updated', needs.store.get('appUpdated') === true),
    )
    this.scales = this.readScales()
    needs.desktop.onDisplaysChange(() => this.onDisplaysChange())
    needs.pageWindows.onLeft(() => this.tellLastClosed())
  }

  on(name: keyof MainWindowEvents, listener: () => void): Stop {
    return this.listeners.on(name, listener)
  }

  /** Opens the window, behind its loader. */
  showLoaderWindow(): void {
    if (this.win) return
    const { desktop, pageWindows } = this.needs
    const isMac = desktop.system === 'mac'
    const loader = this.firstShow.openLoader()
    const win = pageWindows.open({
      role: 'main',
      title: desktop.system === 'ohos' ? OHOS_TITLE : 'kovra',
      bounds: this.place.read(),
      minimumSize: MINIMUM_SIZE,
      hasFrame: !isMac,
      hasMenu: true,
      isTransparent: isMac,
      ...(loader && { sharesProcessWith: loader }),
      ...(isMac && { buttonsAt: { x: 15, y: 13 } }),
    })
    this.win = win
    this.createNetworkMonitor()
    this.firstShow.begin(win)
    win.on('close-request', () => this.close(win))
    win.on('closed', () => {
      this.win = null
      this.dropNetworkMonitor()
    })
    win.on('page-started', () => this.forgetPage(win))
    win.on('page-crashed', ({ reason }) => this.recoverPage(win, reason))
    win.on('state', ({ state, previous }) => {
      if (state.isOnTop !== previous.isOnTop) this.listeners.tell('on-top', undefined)
    })
    onVisibility(win, { shown: () => this.onShown(), left: () => this.onLeft() })
    win.load('kovra://./index.html')
  }

  private close(win: DesktopWindow): void {
    this.updateWindowState()
    this.needs.store.set('windowConfig', this.needs.store.get('mainWindowState'))
    if (this.needs.shared.isAppQuitting) return win.destroy()
    // Who closes a window that is minimised already wants to be rid of it.
    this.isClosedForGood = !this.hasWayBack && (win.state.isMinimised || !win.state.canMinimise)
    this.hideWindow()
    // Who closes a page that hangs finds a new one when they open it again.
    win.endPageIfDeaf()
    this.tellLastClosed()
  }

  private tellLastClosed(): void {
    if (this.isClosedForGood && !this.needs.pageWindows.isAnyInSight)
      this.listeners.tell('last-closed', undefined)
  }

  private onShown(): void {
    this.isClosedForGood = false
    const hotkeys = this.needs.store.get('hotkeys')
    this.send('main-window-show', Array.isArray(hotkeys) ? (hotkeys as HotkeyRecord[]) : undefined)
    this.networkMonitor?.start()
  }

  private onLeft(): void {
    this.listeners.tell('left', undefined)
    this.networkMonitor?.stop()
    this.send('lock-on-window-leave')
  }

  private forgetPage(win: DesktopWindow): void {
    // The docked panel that needed the width went with the page.
    win.setMinimumSize(MINIMUM_SIZE)
    this.setLoginPageContentProtection(false)
    this.listeners.tell('page-gone', undefined)
    this.takeHandledMessages([])
  }

  /** A page whose process died starts anew: all it had is in its database. */
  private recoverPage(win: DesktopWindow, reason: string): void {
    log.error('render-process-gone', { reason })
    this.forgetPage(win)
    // A page that hung never heard that its window was closed.
    this.sendOnceHandled('lock-on-window-leave')
    const now = Date.now()
    this.crashes = [...this.crashes, now].filter((time) => now - time < CRASH_SPAN)
    if (this.crashes.length < CRASHES_BEFORE_GIVING_UP) win.reload()
    else this.listeners.tell('page-given-up', undefined)
  }

  private readScales = () => this.needs.desktop.displays().map(({ scale }) => scale)

  private onDisplaysChange(): void {
    const before = this.scales
    this.scales = this.readScales()
    if (!this.win) return
    if (this.scales.length < before.length) this.comeWithinReach(this.win)
    else if (this.scales.length === before.length && String(this.scales) !== String(before))
      this.fitDisplay(this.win)
  }

  /** The desktop may have squeezed the window of a display that is gone, or left it out of reach. */
  private comeWithinReach(win: DesktopWindow): void {
    const { desktop } = this.needs
    const { width, height } = this.place.read()
    const bounds = { ...win.state.bounds, width, height }
    win.setBounds(isWithinReach(desktop, bounds) ? bounds : ensureVisibleBounds(desktop, bounds))
  }

  /** The window has grown with all that it shows, perhaps beyond the edges of its display. */
  private fitDisplay(win: DesktopWindow): void {
    const { bounds, isMaximised, isFullScreen } = win.state
    if (!isMaximised && !isFullScreen) win.setBounds(clampToWorkArea(this.needs.desktop, bounds))
  }

  updateWindowState(): void {
    if (this.win) this.place.save(this.win)
  }

  beforeQuit(): void {
    this.dropNetworkMonitor()
    this.updateWindowState()
  }

  // Shown and hidden

  /** Shows and hides the client, as its shortcut does. */
  toggleWindow(): void {
    const { win } = this
    if (!win) return this.showWindow()
    const isOhos = this.needs.desktop.system === 'ohos'
    if (isOhos && Date.now() - this.ohosToggledAt < OHOS_TOGGLE_PAUSE) return
    this.ohosToggledAt = Date.now()
    // A window behind others comes forward first. HarmonyOS can't tell.
    if (isInSight(win.state) && (isOhos || win.state.isFocused)) this.hideWindow()
    else this.showWindow()
  }

  /** Brings the window forward, or starts it anew when it is gone. */
  showWindow(): void {
    const { win } = this
    this.firstShow.ask()
    if (!win) return this.showLoaderWindow()
    if (this.firstShow.isUnderWay) return
    if (win.state.isMinimised) win.restore()
    win.show()
    win.focus()
  }

  /** Whether the desktop shows something that brings a hidden window back. */
  private get hasWayBack(): boolean {
    const { system, tray } = this.needs.desktop
    return system === 'mac' || (system !== 'ohos' && tray.isShown)
  }

  hideWindow(): void {
    const { win } = this
    if (!win) return
    log.info('hideWindow', win.id)
    if (!this.hasWayBack && !this.isClosedForGood && win.state.canMinimise) win.minimise()
    else hideAfterFullScreen(win)
  }

  pinWindow(): void {
    this.win?.setOnTop(!this.win.state.isOnTop)
  }

  /** Opens pages of others, to sign in with an account there. */
  openNewWindow(address: string): void {
    const { desktop, configuration } = this.needs
    const { serviceAddress } = configuration.page
    openAppleSignIn(desktop, address, serviceAddress, (channel, message) => this.tell(channel, message))
  }

  async huaweiAccountLogin(): Promise<void> {
    if (!this.win) return
    const data = await signInWithHuawei(this.win)
    if (data !== undefined) this.tell('huawei-account-login-result', { data })
  }

  setLoginPageContentProtection(enable: boolean): void {
    if (this.win && this.needs.desktop.system === 'ohos') protectSignIn(this.win, enable)
  }

  // The network, watched while the window is in sight

  private createNetworkMonitor(): void {
    const { configuration } = this.needs
    this.networkMonitor = new NetworkMonitor({
      checkUrls: [configuration.page.serviceAddress],
      isReachable: (address, timeout) => isReachable(address, timeout, this.needs),
      tell: (isOnline) => this.needs.pageWindows.tellAll('network-status-changed', isOnline),
    })
  }

  private dropNetworkMonitor(): void {
    this.networkMonitor?.dispose()
    this.networkMonitor = null
  }

  // Messages to the page

  /** Lets the page reload itself, unless it doesn't listen yet. */
  reload(): void {
    if (this.handledMessages.has('reload')) this.send('reload')
    else this.win?.reload()
  }

  takeHandledMessages(types: readonly string[]): void {
    this.handledMessages = new Set(types)
    this.listeners.tell('handled-messages', undefined)
    for (const [type, envelope] of this.waiting) {
      if (!this.handledMessages.has(type)) continue
      this.waiting.delete(type)
      this.tell('main-process-messages', envelope)
    }
  }

  /** Another user's page must not open what was meant for this one's. */
  forgetWaiting(): void {
    this.waiting.clear()
  }

  /** The home page may still start, or another page may stand in its place. */
  sendOnceHandled<Type extends keyof MainEnvelopes>(type: Type, data?: MainEnvelopes[Type]): void {
    const envelope = { type, data } as MainEnvelope
    if (this.handledMessages.has(type)) this.tell('main-process-messages', envelope)
    else this.waiting.set(type, envelope)
  }

  /** Lets the page send on what a small window has stored. */
  syncNow(): void {
    this.sendOnceHandled('sync-now')
  }

  /** Each of these needs the window in front: what it opens would stay unseen. */
  loadAccount(): void {
    this.showWindow()
    this.sendOnceHandled('load-account')
  }

  openFeedback(): void {
    this.showWindow()
    this.sendOnceHandled('open-feedback')
  }

  openHelp(): void {
    this.showWindow()
    this.sendOnceHandled('open-help')
  }

  showUpdateWindow(): void {
    this.showWindow()
    this.sendOnceHandled('show-update-window')
  }

  openMemo(slug: string): void {
    this.showWindow()
    this.sendOnceHandled('openMemo', slug)
  }

  tagClicked(tag: string): void {
    this.showWindow()
    this.sendOnceHandled('tagClicked', tag)
  }

  /** Whoever followed the link sees the window already: one that is shown twice at once gets no keys on GNOME. */
  openDeepLink(link: string): void {
    this.send('open-deep-link', link)
  }

  send<Type extends keyof MainEnvelopes>(
    type: Type,
    ...data: undefined extends MainEnvelopes[Type]
      ? [data?: MainEnvelopes[Type]]
      : [data: MainEnvelopes[Type]]
  ): void {
    this.win?.send('main-process-messages', { type, data: data[0] })
  }

  tell<Channel extends keyof HostPushes>(channel: Channel, message: HostPushes[Channel]): void {
    this.win?.send(channel, message)
  }
}
