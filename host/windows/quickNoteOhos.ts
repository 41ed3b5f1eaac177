/**
 * HarmonyOS shows the quick-note window only beside a main window in sight, and may leave it behind that one
 * for a moment: it is raised until it stays.
 */
import type { DesktopWindow } from '../platform/desktop'
import type { MainWindowController } from './mainWindow'
import { isInSight } from './visibility'

/** The main window needs this long to come up. */
const MAIN_WINDOW_FIRST = 200
const RAISED_AGAIN_AFTER = [100, 400]

function raise(window: DesktopWindow): void {
  if (window.isClosed) return
  window.setOnTop(true)
  window.show()
  window.focus()
}

function raiseUntilItStays(window: DesktopWindow): void {
  raise(window)
  for (const delay of RAISED_AGAIN_AFTER) setTimeout(() => isInSight(window.state) && raise(window), delay)
}

export function showBesideMainWindow(window: DesktopWindow, mainWindow: MainWindowController): void {
  if (mainWindow.win && isInSight(mainWindow.win.state)) return raiseUntilItStays(window)
  mainWindow.showWindow()
  setTimeout(() => raiseUntilItStays(window), MAIN_WINDOW_FIRST)
}
