// Copies two cells as a spreadsheet does, with a picture of them: `gjs -m spreadsheet.js PICTURE`.
import Gdk from 'gi://Gdk?version=3.0'
import GLib from 'gi://GLib'
import Gtk from 'gi://Gtk?version=3.0'

Gtk.init(null)
const [picture] = ARGV
const encode = (text) => new TextEncoder().encode(text)
const copied = [
  ['image/png', GLib.file_get_contents(picture)[1]],
  ['text/html', encode('<table><tr><td>milk</td><td>2</td></tr></table>')],
  ['UTF8_STRING', encode('milk\t2\n')],
]
const clipboard = Gdk.Atom.intern('CLIPBOARD', false)
const owner = new Gtk.Invisible()
copied.forEach(([type], place) =>
  Gtk.selection_add_target(owner, clipboard, Gdk.Atom.intern(type, false), place),
)
owner.connect('selection-get', (_owner, data, place) => data.set(data.get_target(), 8, copied[place][1]))
if (Gtk.selection_owner_set(owner, clipboard, Gdk.CURRENT_TIME)) print('copied')
Gtk.main()
