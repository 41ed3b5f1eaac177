/**
 * What every desktop's windows share: the copy of their state, their listeners, and the gate through
 * which the messages of their page come.
 *
 * A change that the host makes shows in `state` at once, where the desktop can't refuse it: whoever
 * hides a window and asks the next moment must not hear that it is visible. Listeners hear of it after
 * the call has returned.
 */
import { mayUse } from '@common/host/channels'
import type { WindowRole } from '@common/host/windowRole'
import type {
  DesktopWindow,
  MenuItem,
  PageMessage,
  Rectangle,
  Size,
  Stop,
  WindowEvents,
  WindowOptions,
  WindowState,
} from './desktop'
import { Listeners } from './listeners'
import type { WindowChange } from './windowChange'

const DEFAULT_SIZE: Size = { width: 800, height: 600 }

export abstract class WindowModel implements DesktopWindow {
  readonly role: WindowRole | null
  private current: Readonly<WindowState>
  private told: Readonly<WindowState>
  private isGone = false
  private readonly listeners = new Listeners<WindowEvents>()

  constructor(
    readonly id: number,
    options: WindowOptions,
  ) {
    this.role = options.role
    this.current = {
      bounds: { x: 0, y: 0, ...DEFAULT_SIZE, ...options.bounds },
      isVisible: false,
      isFocused: false,
      isMinimised: false,
      isMaximised: false,
      isFullScreen: false,
      isOnTop: options.isOnTop ?? false,
      canMinimise: true,
    }
    this.told = this.current
  }

  get state(): Readonly<WindowState> {
    return this.current
  }

  get isClosed(): boolean {
    return this.isGone
  }

  on<Name extends keyof WindowEvents>(name: Name, listener: (event: WindowEvents[Name]) => void): Stop {
    return this.listeners.on(name, listener)
  }

  load = (address: string) => this.change({ kind: 'load', address })
  reload = () => this.change({ kind: 'reload' })
  endPageIfDeaf = () => this.change({ kind: 'end-page-if-deaf' })
  goBack = () => this.change({ kind: 'history', steps: -1 })
  goForward = () => this.change({ kind: 'history', steps: 1 })
  show = () => this.change({ kind: 'show', takesFocus: true })
  showInactive = () => this.change({ kind: 'show', takesFocus: false })
  focus = () => this.change({ kind: 'focus' })
  hide = () => this.change({ kind: 'hide' })
  minimise = () => this.change({ kind: 'minimise' })
  restore = () => this.change({ kind: 'restore' })
  maximise = () => this.change({ kind: 'maximise' })
  setFullScreen = (isOn: boolean) => this.change({ kind: 'full-screen', isOn })
  setBounds = (bounds: Partial<Rectangle>) => this.change({ kind: 'bounds', bounds })
  setMinimumSize = (size: Size) => this.change({ kind: 'minimum-size', size })
  setOnTop = (isOn: boolean) => this.change({ kind: 'on-top', isOn })
  setTitle = (title: string) => this.change({ kind: 'title', title })
  setBackground = (colour: string) => this.change({ kind: 'background', colour })
  setZoom = (factor: number) => this.change({ kind: 'zoom', factor })
  openDeveloperTools = () => this.change({ kind: 'developer-tools' })
  destroy = () => this.change({ kind: 'destroy' })

  abstract send(channel: string, message: unknown): void
  abstract popUpMenu(items: readonly MenuItem[], at?: { x: number; y: number }): void
  abstract readText(selector: string): Promise<string | null>
  abstract readPicture(): Promise<Uint8Array>
  abstract setContentProtection(isOn: boolean): boolean
  /** Makes the change on the real desktop. */
  protected abstract carryOut(change: WindowChange): void

  /** Takes over what is now known of the window. */
  protected takeState(state: WindowState): void {
    if (this.isGone) return
    this.current = state
    if (sameState(this.told, state)) return
    const previous = this.told
    this.told = state
    queueMicrotask(() => this.tell('state', { state, previous }))
  }

  protected tell<Name extends keyof WindowEvents>(name: Name, event: WindowEvents[Name]): boolean {
    return this.listeners.tell(name, event)
  }

  protected markClosed(): void {
    if (this.isGone) return
    this.isGone = true
    queueMicrotask(() => this.tell('closed', undefined))
  }

  /** Lets a message of the page pass only on the channels of its role. */
  protected admit(message: PageMessage): void {
    const isAllowed = this.role !== null && mayUse(this.role, message.channel)
    if (!isAllowed) console.warn(`The ${this.role} page may not use the channel "${message.channel}"`)
    const isHeard = isAllowed && this.tell('message', message)
    if (!isHeard) message.fail?.(`no answer on "${message.channel}"`)
  }

  private change(change: WindowChange): void {
    if (this.isGone) return
    this.carryOut(change)
    if (change.kind === 'destroy') this.markClosed()
  }
}

function sameState(a: WindowState, b: WindowState): boolean {
  const { bounds: placeA, ...flagsA } = a
  const { bounds: placeB, ...flagsB } = b
  const same = <Fields extends object>(one: Fields, other: Fields) =>
    Object.entries(one).every(([name, value]) => other[name as keyof Fields] === value)
  return same(placeA, placeB) && same(flagsA, flagsB)
}
