/** The desktop program: it owns the native windows and does what the host asks over two pipes. */
import GLib from 'gi://GLib'
import Gtk from 'gi://Gtk?version=3.0'

GLib.set_prgname('kovra')
Gtk.init(null)
