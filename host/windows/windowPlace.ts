import { isRecord } from '@common/checks'
import type { Desktop, DesktopWindow, Rectangle, Size } from '../platform/desktop'
import type { StoreManager } from '../settings'
import { centreOnPrimary, isRectangle, isWithinReach } from './placement'
import { isInSight } from './visibility'

/** A move is a hundred steps: only the last one is worth a write. */
const SAVE_AFTER = 300

/** Remembers where a window stood, under a key of the settings. */
export class WindowPlace {
  private saving: NodeJS.Timeout | null = null

  constructor(
    private readonly desktop: Pick<Desktop, 'displays'>,
    private readonly store: StoreManager,
    private readonly key: string,
    private readonly defaultSize: Size,
    /** What to remember, where a window is larger for a while than its user wants it. */
    private readonly boundsOf = ({ state }: DesktopWindow): Rectangle => state.bounds,
  ) {}

  /** In the middle of the screen when the place is unknown, or on a display that is gone since. */
  read(): Rectangle {
    const stored = this.store.get(this.key)
    if (!isRectangle(stored)) return centreOnPrimary(this.desktop, this.defaultSize)
    const { x, y, width, height } = stored
    // A stored 0 has always meant "unknown".
    const isKnown = x !== 0 && y !== 0 && isWithinReach(this.desktop, stored)
    return isKnown ? { x, y, width, height } : centreOnPrimary(this.desktop, stored)
  }

  get wasMaximised(): boolean {
    const stored = this.store.get(this.key)
    return isRecord(stored) && stored.isMaximised === true
  }

  /** Saves while the window is used: a crash or a hard end of the session leaves no moment for it. */
  follow(window: DesktopWindow): void {
    window.on('state', ({ state }) => {
      if (!isInSight(state)) return
      this.cancelSaving()
      this.saving = setTimeout(() => this.save(window), SAVE_AFTER)
    })
    window.on('closed', () => this.cancelSaving())
  }

  save(window: DesktopWindow): void {
    this.cancelSaving()
    const { isMaximised, isFullScreen } = window.state
    // A hidden window doesn't tell whether it is maximised.
    if (!isInSight(window.state)) return
    const { x, y, width, height } = this.boundsOf(window)
    // What a window that fills the screen shrinks back to is the place it had before.
    const place = isMaximised || isFullScreen ? this.read() : { x, y, width, height }
    this.store.set(this.key, { ...place, ...(isMaximised && { isMaximised }) })
  }

  private cancelSaving(): void {
    if (this.saving) clearTimeout(this.saving)
    this.saving = null
  }
}
