/*
 * Opens a frameless window on top of the others that shows itself once ready but never closes
 * itself: the caller receives it and must destroy it. The theme is read once, at creation.
 */
import type { Desktop, DesktopWindow, Rectangle } from '../platform/desktop'

const BACKGROUND = { light: '#ffffff', dark: '#000000' } as const

/** Covers the main window, in its place, until that has painted. */
export function openLoaderWindow(desktop: Desktop, bounds: Partial<Rectangle>): DesktopWindow {
  const loader = desktop.createWindow({
    role: 'loader',
    title: 'kovra',
    bounds,
    background: BACKGROUND[desktop.theme.isDark ? 'dark' : 'light'],
    hasFrame: false,
    isResizable: false,
    isTransparent: true,
    isOnTop: true,
  })
  loader.on('ready', () => loader.show())
  loader.load('kovra://./loader.html')
  return loader
}
