/**
 * How the main window comes to be seen:
 *
 *   loader shown -> main page rendered -> main window shown below it -> page painted, loader gone
 *                                                                    -> 5 s later the start counts as good
 *
 * A hidden page can render but not paint, so the loader stays on top for the moment between.
 */
import type { HostCommands } from '@common/host/messages'
import type { HostBasics } from '../basics'
import type { DesktopWindow } from '../platform/desktop'
import type { BootRecovery } from '../recovery/bootState'
import { openLoaderWindow } from './loaderWindow'
import { StartAcknowledgement } from './startAcknowledgement'
import type { WindowPlace } from './windowPlace'

/** A page that fails to say that it has rendered is shown all the same: it may show what went wrong. */
const SHOWN_AT_LAST_AFTER = 10_000

export interface FirstShowNeeds extends Pick<HostBasics, 'desktop' | 'store'> {
  boot: BootRecovery
  isLoginStart: boolean
}

export class FirstShow {
  readonly acknowledgement: StartAcknowledgement
  private loader: DesktopWindow | null = null
  private showingAtLast: NodeJS.Timeout | undefined
  private isAskedFor = false

  constructor(
    private readonly needs: FirstShowNeeds,
    private readonly place: WindowPlace,
    private readonly onShown: () => void,
  ) {
    this.acknowledgement = new StartAcknowledgement(needs.boot)
  }

  /** While it lasts, the window shows by itself. */
  get isUnderWay(): boolean {
    return this.showingAtLast !== undefined
  }

  /** The user asks for the window. It then comes in sight at a start with their session, too. */
  ask(): void {
    this.isAskedFor = true
  }

  /** Answers the loader window, if there is one. */
  openLoader(): DesktopWindow | null {
    const { desktop, isLoginStart } = this.needs
    if (desktop.system !== 'ohos' && !isLoginStart) this.loader = openLoaderWindow(desktop, this.place.read())
    return this.loader
  }

  begin(window: DesktopWindow): void {
    this.showingAtLast = setTimeout(() => {
      this.show(window)
      this.closeLoader()
    }, SHOWN_AT_LAST_AFTER)
    window.on('closed', () => {
      clearTimeout(this.showingAtLast)
      this.showingAtLast = undefined
      this.closeLoader()
    })
  }

  onPageView(window: DesktopWindow, stage: HostCommands['page-view']): void {
    if (stage === 'painted') this.closeLoader()
    else if (this.isUnderWay) this.show(window)
  }

  private show(window: DesktopWindow): void {
    clearTimeout(this.showingAtLast)
    this.showingAtLast = undefined
    if (this.needs.isLoginStart && !this.isAskedFor) this.keepOutOfSight(window)
    else {
      if (this.place.wasMaximised) window.maximise()
      window.show()
    }
    this.place.follow(window)
    this.onShown()
    this.acknowledgement.windowShown()
  }

  /** Started with the user's session: minimised, and gone as soon as the tray icon can bring it back. */
  private keepOutOfSight(window: DesktopWindow): void {
    window.showInactive()
    window.minimise()
    const stop = this.needs.desktop.tray.onChange((isShown) => {
      stop()
      if (isShown && window.state.isMinimised) window.hide()
    })
  }

  private closeLoader(): void {
    this.loader?.destroy()
    this.loader = null
  }
}
