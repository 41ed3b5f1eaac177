import type { PageContext, MenuItem, WindowOptions } from '../desktop'
import { WindowModel } from '../window'
import { stateAfter, type WindowChange } from '../windowChange'

/** A window without a screen. The test plays its user and its page with the methods below. */
export class MemoryWindow extends WindowModel {
  address: string | null = null
  title: string
  background: string
  zoom = 1
  isProtected = false
  /** Each change in order, for tests of what happens before what. */
  readonly changes: WindowChange[] = []
  /** What the host sent to the page. */
  readonly sent: { channel: string; message: unknown }[] = []
  popUp: { items: readonly MenuItem[]; at?: { x: number; y: number } } | null = null
  /** What `readText` finds on the page, by selector. */
  readonly texts = new Map<string, string>()
  /** What `readPicture` brings. */
  picture: Uint8Array = new Uint8Array()

  constructor(
    id: number,
    readonly options: WindowOptions,
    private readonly canProtect: boolean,
  ) {
    super(id, options)
    this.title = options.title
    this.background = options.background
  }

  send = (channel: string, message: unknown) => {
    if (!this.isClosed) this.sent.push({ channel, message })
  }

  popUpMenu(items: readonly MenuItem[], at?: { x: number; y: number }): void {
    this.popUp = { items, at }
  }

  readText = async (selector: string) => this.texts.get(selector) ?? null
  readPicture = async () => this.picture

  setContentProtection(isOn: boolean): boolean {
    if (this.canProtect) this.isProtected = isOn
    return this.canProtect
  }

  protected carryOut(change: WindowChange): void {
    this.changes.push(change)
    if (change.kind === 'load') this.address = change.address
    if (change.kind === 'title') this.title = change.title
    if (change.kind === 'background') this.background = change.colour
    if (change.kind === 'zoom') this.zoom = change.factor
    this.takeState(stateAfter(this.state, change))
  }

  /** The page is left for another, or loaded anew. */
  startLoading = () => this.tell('page-started', undefined)

  /** The page has loaded; the first time, the window can be shown. */
  finishLoading(): void {
    const isFirst = !this.hasLoaded
    this.hasLoaded = true
    this.tell('page-loaded', { address: this.address ?? '' })
    if (isFirst) this.tell('ready', undefined)
  }
  private hasLoaded = false

  failLoading = (reason: string) => this.tell('page-failed', { address: this.address ?? '', reason })
  crashPage = (reason = 'crashed') => this.tell('page-crashed', { reason })
  stopResponding = () => this.tell('page-responsive', false)
  respondAgain = () => this.tell('page-responsive', true)

  /** The page sends a command. */
  command = (channel: string, payload?: unknown) => this.admit({ channel, payload })

  /** The page asks, and awaits the answer. */
  request = (channel: string, payload?: unknown): Promise<unknown> =>
    new Promise((answer, reject) =>
      this.admit({ channel, payload, answer, fail: (message) => reject(new Error(message)) }),
    )

  /** The user presses the window's close button. */
  pressClose = () => this.tell('close-request', undefined)
  followLink = (address: string) => this.tell('link', { address })

  openContextMenu = (context: Partial<PageContext> = {}) =>
    this.tell('context-menu', {
      x: 0,
      y: 0,
      isEditable: false,
      selectedText: '',
      linkAddress: '',
      imageAddress: '',
      ...context,
    })

  /** The user, or the window manager, does this to the window. */
  happen = (change: WindowChange) => this.takeState(stateAfter(this.state, change))
  refuseMinimising = () => this.takeState({ ...this.state, canMinimise: false })
  loseFocus = () => this.takeState({ ...this.state, isFocused: false })
}
