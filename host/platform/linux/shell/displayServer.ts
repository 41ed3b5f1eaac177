/** What a window depends on besides its page: X11 or Wayland, and the size of the user's text. */
import Gdk from 'gi://Gdk?version=3.0'
import GdkX11 from 'gi://GdkX11?version=3.0'
import GLib from 'gi://GLib'
import type Gtk from 'gi://Gtk?version=3.0'
import type { Rectangle } from '../../desktop'
import { isGnome } from '../ownNames'

/**
 * Whether our windows are X11 ones, as they are on Wayland too unless the user chose otherwise. Wayland itself lets no
 * program place its windows, keep them on top, or learn where they are.
 */
export const isX11 = (): boolean => Gdk.Display.get_default() instanceof GdkX11.X11Display

export const IS_GNOME = isGnome(GLib.getenv('XDG_CURRENT_DESKTOP'))

/** The desktops that show minimised Wayland windows in a panel. Nothing else tells. */
const HAS_WINDOW_LIST = /GNOME|KDE/

export function canMinimise(): boolean {
  const screen = Gdk.Screen.get_default()
  if (screen instanceof GdkX11.X11Screen)
    return screen.supports_net_wm_hint(Gdk.Atom.intern('_NET_WM_ACTION_MINIMIZE', false))
  return HAS_WINDOW_LIST.test(GLib.getenv('XDG_CURRENT_DESKTOP') ?? '')
}

/** Brings the window before all others, on the workspace that the user sees, with the focus. */
export function comeForward(window: Gtk.Window): void {
  window.set_accept_focus(true)
  const surface = window.get_window()
  if (!(surface instanceof GdkX11.X11Window)) return window.present()
  // Some window managers, as openbox, leave it on its own workspace otherwise, and the keys with the program in front.
  surface.move_to_current_desktop()
  // GNOME takes a window that names no time for one that steals the focus, and only says that it is ready.
  window.present_with_time(GdkX11.x11_get_server_time(surface))
}

/** For a window that is about to be shown. */
export function restore(window: Gtk.Window): void {
  // While somebody looks at its list of notices, GNOME brings no minimised X11 window forward, but one that is shown anew.
  if (IS_GNOME && isX11()) window.hide()
  window.deiconify()
}

const USUAL_DPI = 96

/** Where the user has chosen larger text, the web view draws the whole page larger. */
function textScale(): number {
  const dpi = Gdk.Screen.get_default()!.get_resolution()
  return dpi > 0 ? dpi / USUAL_DPI : 1
}

function scaled<Lengths extends Partial<Rectangle>>(lengths: Lengths, factor: number): Lengths {
  const each = Object.entries(lengths).map(([name, length]) => [name, length && Math.round(length * factor)])
  return Object.fromEntries(each) as Lengths
}

/** The host counts in the pixels of pages, so that its windows grow with what they show. GTK counts in those of the screen. */
export const onScreen = <Lengths extends Partial<Rectangle>>(lengths: Lengths): Lengths =>
  scaled(lengths, textScale())
export const inPage = <Lengths extends Partial<Rectangle>>(lengths: Lengths): Lengths =>
  scaled(lengths, 1 / textScale())
