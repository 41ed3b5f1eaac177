/** What only macOS offers. */
import type { DesktopWindow, Stop } from './desktop'

export interface PressedKey {
  key: string
  isRepeat: boolean
  modifiers: readonly ('command' | 'control' | 'option' | 'shift')[]
}

export interface DesktopMac {
  /** Whether the application is hidden as a whole. */
  readonly isHidden: boolean
  hideApplication(): void
  /** Every window that is not closed, the oldest first. */
  windows(): readonly DesktopWindow[]
  onActiveChange(listener: (isActive: boolean) => void): Stop
  /** Hears each key of each window before its page. A listener that answers true keeps the key from the page. */
  onKeyDown(listener: (key: PressedKey) => boolean): Stop
  /** Shows the dictionary's entry for what is selected in the window. */
  lookUpSelection(window: DesktopWindow): void
  /** Answers the result of an AppleScript in source form, as `osascript -s s` prints it. */
  runAppleScript(script: string, limits: { timeout: number; mostBytes: number }): Promise<string>
  /** Null where the application carries no widget extension. */
  readonly widgets: { applicationDataFolder: string; reloadAllTimelines(): void } | null
}
