import type { DesktopWindow, Stop, WindowState } from '../platform/desktop'

export const isInSight = ({ isVisible, isMinimised }: Readonly<WindowState>): boolean =>
  isVisible && !isMinimised

/** Tells when a window comes into sight, and when it is hidden or minimised. */
export const onVisibility = (
  window: DesktopWindow,
  { shown, left }: { shown?: () => void; left?: () => void },
): Stop =>
  window.on('state', ({ state, previous }) => {
    if (isInSight(state) === isInSight(previous)) return
    if (isInSight(state)) shown?.()
    else left?.()
  })

/** A window that is hidden while it fills the screen would leave that screen black. */
export function hideAfterFullScreen(window: DesktopWindow, isStillWanted = () => true): void {
  if (!window.state.isFullScreen) return window.hide()
  const stop = window.on('state', ({ state }) => {
    if (state.isFullScreen) return
    stop()
    if (isStillWanted()) window.hide()
  })
  window.setFullScreen(false)
}
