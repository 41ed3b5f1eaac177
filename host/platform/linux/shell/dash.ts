/**
 * "Quit" in the menu of the client's icon, in GNOME's dash. By itself it only asks each window to close, and ours stay
 * at hand then. So the windows name an action that GNOME takes in place of that.
 */
import Gio from 'gi://Gio'
import GdkX11 from 'gi://GdkX11?version=3.0'
import type Gtk from 'gi://Gtk?version=3.0'
import { sessionBus } from './sessionBus'

const PATH = '/org/kovra/Kovra'

export function offerQuit(quit: () => void): void {
  const action = new Gio.SimpleAction({ name: 'quit' })
  action.connect('activate', quit)
  const actions = new Gio.SimpleActionGroup()
  actions.add_action(action)
  sessionBus()?.export_action_group(PATH, actions)
}

/** Must be called once the window has its native part, and before it is first shown. */
export function nameActions(window: Gtk.Window): void {
  const name = sessionBus()?.get_unique_name()
  const surface = window.get_window()
  if (!name || !(surface instanceof GdkX11.X11Window)) return
  surface.set_utf8_property('_GTK_UNIQUE_BUS_NAME', name)
  surface.set_utf8_property('_GTK_APPLICATION_OBJECT_PATH', PATH)
}
