import Gtk from 'gi://Gtk?version=3.0'
import type { CaretRhythm } from '../bridgeSetup'

const LONGEST_BLINK_MS = 2 ** 31 - 1

/**
 * The web view's own caret blinks for ever, and wakes the client a hundred times a second for that. So it stays where it
 * is for weeks, and the bridge script lets it blink as GTK's own fields do: for some seconds after the last key or click.
 * Switching the blinking off instead would have the web view draw without a pause.
 */
export function takeOverCaret(): CaretRhythm | null {
  const settings = Gtk.Settings.get_default()!
  const { gtk_cursor_blink: blinks, gtk_cursor_blink_time: blinkMs } = settings
  settings.gtk_cursor_blink = true
  settings.gtk_cursor_blink_time = LONGEST_BLINK_MS
  return blinks ? { intervalMs: blinkMs / 2, restsAfterMs: settings.gtk_cursor_blink_timeout * 1000 } : null
}
