import type { DesktopWindow } from '../platform/desktop'

export type EffectiveTheme = 'dark' | 'light'

/** What shows until a page has painted, and at its edges while the window grows. */
export const windowBackgroundColor = (theme: EffectiveTheme): string =>
  theme === 'dark' ? '#202020' : '#ffffff'

export function applyWindowBackground(window: DesktopWindow | null, theme: EffectiveTheme): void {
  if (window && !window.isClosed) window.setBackground(windowBackgroundColor(theme))
}
