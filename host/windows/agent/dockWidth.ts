/** Widens the main window for the docked agent panel, and gives that width back when the panel leaves. */
import { isNumber } from '@common/checks'
import type { DockConstraints } from '@common/host/windowMessages'
import { clamp } from '@common/numbers'
import type { Desktop, DesktopWindow } from '../../platform/desktop'
import { MINIMUM_SIZE } from '../mainWindow'
import { workAreaOf } from '../placement'

/** Narrower than this, the home page would change to its layout for phones. */
const NARROWEST_COLUMNS = 769

interface Growth {
  applied: number
  /** How far the window moved left to stay on its display. */
  shiftedBy: number
  /** The width that the host has set last. Any other one is the user's, and is not taken from them. */
  width: number
}

const pixels = (value: unknown): number => (isNumber(value) ? Math.round(value) : 0)

const fillsScreen = ({ state }: DesktopWindow): boolean => state.isMaximised || state.isFullScreen

export class DockWidth {
  private readonly growths = new WeakMap<DesktopWindow, Growth>()

  constructor(private readonly desktop: Desktop) {}

  apply(win: DesktopWindow, { minWidth, fitWidth, growBy, shrinkBy }: DockConstraints): void {
    if (pixels(minWidth) > 0) this.dock(win, pixels(minWidth), pixels(fitWidth), Math.max(pixels(growBy), 0))
    else this.undock(win, pixels(shrinkBy))
  }

  private dock(win: DesktopWindow, minWidth: number, fitWidth: number, growBy: number): void {
    const { bounds } = win.state
    const area = workAreaOf(this.desktop, bounds)
    const minimum = Math.min(minWidth, area.width)
    const width = Math.min(Math.max(bounds.width + growBy, fitWidth, minimum), area.width)
    if (!fillsScreen(win) && width > bounds.width) {
      const x = clamp(bounds.x, area.x, area.x + area.width - width)
      win.setBounds({ ...bounds, x, width })
      const earlier = this.growths.get(win)
      if (growBy > 0) this.growths.set(win, { applied: width - bounds.width, shiftedBy: bounds.x - x, width })
      else if (earlier?.width === bounds.width) earlier.width = width
    }
    // After the bounds: the desktop would first grow the window to its minimum, and that would show.
    win.setMinimumSize({ ...MINIMUM_SIZE, width: minimum })
  }

  private undock(win: DesktopWindow, shrinkBy: number): void {
    const growth = this.growths.get(win)
    this.growths.delete(win)
    win.setMinimumSize(MINIMUM_SIZE)
    if (fillsScreen(win)) return
    const { bounds } = win.state
    if (growth?.width === bounds.width)
      win.setBounds({ ...bounds, x: bounds.x + growth.shiftedBy, width: bounds.width - growth.applied })
    else if (shrinkBy > 0 && bounds.width > NARROWEST_COLUMNS)
      win.setBounds({ ...bounds, width: Math.max(NARROWEST_COLUMNS, bounds.width - shrinkBy) })
  }
}
