/**
 * When a desktop may ask its user something. Its question takes the focus, and with it all that somebody types: so it
 * comes only after a while in which nobody has pressed a key or button, and nothing half-written stands in the window.
 */
import Gdk from 'gi://Gdk?version=3.0'
import GdkX11 from 'gi://GdkX11?version=3.0'
import Gtk from 'gi://Gtk?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import { comeForward } from './displayServer'
import { pause } from './pause'
import { readInPage } from './reader'

const REST_MS = 10_000
const LOOK_AGAIN_MS = 1000
/** A desktop that has much to do opens its question so late. */
const LONGEST_OPENING_MS = 20_000
/** Whoever writes presses the next key within this time. */
const BETWEEN_KEYS_MS = 700

const HOLDS_TEXT = `[...document.querySelectorAll('[contenteditable=true], textarea')]
  .some((field) => (field.value ?? field.textContent).trim() !== '')`

/** Settles after such a while, or when the question is not wanted any more. */
export async function untilNobodyWrites(isWanted: () => boolean): Promise<void> {
  let restsSince = Date.now()
  let lastPress = 0
  while (isWanted()) {
    // Nobody knows what is typed into other programs.
    const window = windowInFront()
    const press = timeOfLastPress()
    if (!window || press !== lastPress || (await holdsText(window))) restsSince = Date.now()
    else if (Date.now() - restsSince > REST_MS) return keepWriters(window)
    lastPress = press
    await pause(LOOK_AGAIN_MS)
  }
}

/** Whoever begins to write before the question has opened gets the focus back. The question waits behind. */
function keepWriters(window: Gtk.Window): void {
  const end = Date.now() + LONGEST_OPENING_MS
  const listener = window.connect('focus-out-event', () => {
    window.disconnect(listener)
    const surface = window.get_window()
    if (Date.now() < end && surface instanceof GdkX11.X11Window)
      if (GdkX11.x11_get_server_time(surface) - timeOfLastPress() < BETWEEN_KEYS_MS) comeForward(window)
    return false
  })
}

const windowInFront = () =>
  (Gtk.Window.list_toplevels() as Gtk.Window[]).find((window) => window.is_active) ?? null

/** In any of our windows, by the clock of the display server. As Wayland windows they don't tell. */
function timeOfLastPress(): number {
  const display = Gdk.Display.get_default()
  return display instanceof GdkX11.X11Display ? display.get_user_time() : 0
}

async function holdsText(window: Gtk.Window): Promise<boolean> {
  const parts = (window.get_child() as Gtk.Container | null)?.get_children() ?? []
  const page = parts.find((part) => part instanceof WebKit2.WebView)
  // Without a page it is a dialog: somebody is busy with that.
  return !(page instanceof WebKit2.WebView) || readInPage<boolean>(page, HOLDS_TEXT).catch(() => true)
}
