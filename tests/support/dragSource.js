// A window from which a test drags a file: `gjs -m dragSource.js PATH X Y`. Prints a line when it is there.
import Gdk from 'gi://Gdk?version=3.0'
import Gio from 'gi://Gio'
import Gtk from 'gi://Gtk?version=3.0'

const [path, x, y] = ARGV
Gtk.init(null)
const window = new Gtk.Window({ title: 'drag source', default_width: 80, default_height: 60 })
const handle = new Gtk.Button({ label: 'file' })
handle.drag_source_set(Gdk.ModifierType.BUTTON1_MASK, [], Gdk.DragAction.COPY)
handle.drag_source_add_uri_targets()
handle.connect('drag-data-get', (_handle, _context, data) =>
  data.set_uris([Gio.File.new_for_path(path).get_uri()]),
)
window.add(handle)
window.move(Number(x), Number(y))
window.connect('map-event', () => print('there'))
window.show_all()
Gtk.main()
