/** What X11 and Wayland do differently with a window. */
import Gdk from 'gi://Gdk?version=3.0'
import GdkX11 from 'gi://GdkX11?version=3.0'
import type Gtk from 'gi://Gtk?version=3.0'

/**
 * Whether our windows are X11 ones, as they are on Wayland too unless the user chose otherwise. Wayland itself lets no
 * program place its windows, keep them on top, or learn where they are.
 */
export const isX11 = (): boolean => Gdk.Display.get_default() instanceof GdkX11.X11Display

/** Brings the window before all others, with the focus. */
export function comeForward(window: Gtk.Window): void {
  const surface = window.get_window()
  // GNOME takes a window that names no time for one that steals the focus, and only says that it is ready.
  if (surface instanceof GdkX11.X11Window) window.present_with_time(GdkX11.x11_get_server_time(surface))
  else window.present()
}
