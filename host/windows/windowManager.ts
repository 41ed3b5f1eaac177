import { isRecord } from '@common/checks'
import type { AgentWindowRequest } from '@common/host/windowMessages'
import type { DesktopWindow } from '../platform/desktop'
import { AgentWindowController } from './agent/agentWindow'
import { MainWindowController, type MainWindowNeeds } from './mainWindow'
import { PinWindowController } from './pinned/pinWindows'
import { TrayWindowController } from './quickNoteWindow'
import { WindowRegistry } from './windowRegistry'

/** How far right of and below a pinned window a new note begins. */
const NEW_NOTE_OFFSET = 24
/** As a pinned memo names them. */
const OPEN_IN_APP_KEYS = 'CommandOrControl+Shift+O'

/** Holds the controller of each kind of window, and moves work from one window to another. */
export class WindowManager {
  readonly registry: WindowRegistry
  readonly mainWindow: MainWindowController
  readonly trayWindow: TrayWindowController
  readonly pinWindow: PinWindowController
  readonly agentWindow: AgentWindowController
  /** The id of whoever is signed in. */
  private user: unknown
  /** The last memo that the quick-note window has stored. */
  private lastNote = ''

  constructor(private readonly needs: MainWindowNeeds) {
    const registry = (this.registry = new WindowRegistry(needs.store))
    const mainWindow = (this.mainWindow = new MainWindowController(needs))
    const trayWindow = (this.trayWindow = new TrayWindowController({ ...needs, mainWindow }))
    this.pinWindow = new PinWindowController({ ...needs, mainWindow, registry })
    this.agentWindow = new AgentWindowController({ ...needs, mainWindow, trayWindow })
    const stored = needs.store.get('user')
    this.user = isRecord(stored) ? stored.id : undefined
  }

  createAllWindows(): void {
    this.mainWindow.showLoaderWindow()
  }

  /** The windows of one user go when nobody, or somebody else, is signed in. */
  setUser(id: number | string | undefined): void {
    if (this.user && id !== this.user) {
      this.mainWindow.forgetWaiting()
      this.pinWindow.closeAll()
      this.agentWindow.destroy()
    }
    this.user = id
    if (id) this.pinWindow.onSignIn()
  }

  /**
   * A memo of the quick-note window is stored: it stays on the desktop in that place, unless the user wants not, or has
   * locked the client. Who writes on keeps the window, and its keys; who has put it away meanwhile sees it no more.
   */
  afterPublish(slug: string): void {
    const { trayWindow } = this
    const { shared, store } = this.needs
    const note = trayWindow.win
    this.lastNote = slug
    if (trayWindow.isUnsaved) return
    if (!note?.state.isVisible || shared.isLocked || store.get('newNoteCloseAfterPublish') === true)
      trayWindow.hideTrayWindowAfterPublish()
    else {
      trayWindow.isMemoComing = true
      this.pinWindow.pin({
        slug,
        bounds: note.state.bounds,
        mayShow: () => note.state.isVisible && !trayWindow.isUnsaved && slug === this.lastNote,
        mayFocus: () => false,
        beforeShown: () => trayWindow.comeDown(),
        onShown: (memo) => trayWindow.giveWayTo(memo),
      })
    }
  }

  replacePinWithNewNote({ state: { bounds } }: DesktopWindow): void {
    this.trayWindow.showAt({ ...bounds, x: bounds.x + NEW_NOTE_OFFSET, y: bounds.y + NEW_NOTE_OFFSET })
  }

  /** The shortcut that shows and hides the client. Where a pinned memo is in front, its own button names these keys. */
  openHotkey(): void {
    const pinned = [...this.registry.allWindows.values()].find(({ win }) => win.state.isFocused)
    const { openHotKey, isLocked } = this.needs.shared
    if (pinned && openHotKey === OPEN_IN_APP_KEYS && !isLocked) this.mainWindow.openMemo(pinned.slug)
    else this.mainWindow.toggleWindow()
  }

  agentWindowHotkey(): void {
    if (this.agentWindow.isInFront) this.agentWindow.hide()
    else this.summonAgent()
  }

  openAgentWindowFromMenu(request: AgentWindowRequest = {}): void {
    if (this.agentWindow.isOpen) this.agentWindow.show(request)
    else this.summonAgent(request)
  }

  /** The main page goes first: its panel may hold an unsent chat to bring along. */
  private summonAgent(request?: AgentWindowRequest): void {
    const { mainWindow } = this
    if (!this.user || this.needs.shared.isLocked) mainWindow.showWindow()
    else if (mainWindow.handledMessages.has('agent-window-hotkey'))
      mainWindow.send('agent-window-hotkey', request)
    else this.agentWindow.show(request)
  }
}
