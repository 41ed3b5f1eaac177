// A window from which a test drags a file, a picture of a web page by its address, or words: `gjs -m dragSource.js PATH X Y`.
// Prints a line when it is there, each time that what lies under the pointer begins or ceases to take the file, and at the
// end whether that was copied or moved: programs delete what was moved.
import Gdk from 'gi://Gdk?version=3.0'
import Gio from 'gi://Gio'
import Gtk from 'gi://Gtk?version=3.0'

const [path, x, y] = ARGV
Gtk.init(null)
const window = new Gtk.Window({ title: 'drag source', default_width: 80, default_height: 60 })
const handle = new Gtk.Button({ label: 'file' })
handle.drag_source_set(Gdk.ModifierType.BUTTON1_MASK, [], Gdk.DragAction.COPY | Gdk.DragAction.MOVE)
if (path.startsWith('http')) {
  const markup = Gdk.Atom.intern('text/html', false)
  const targets = Gtk.TargetList.new([])
  targets.add(markup, 0, 0)
  targets.add_text_targets(1)
  handle.drag_source_set_target_list(targets)
  handle.connect('drag-data-get', (_handle, _context, data, target) =>
    target ? data.set_text(path, -1) : data.set(markup, 8, new TextEncoder().encode(`<img src="${path}">`)),
  )
} else if (!path.startsWith('/')) {
  handle.drag_source_add_text_targets()
  handle.connect('drag-data-get', (_handle, _context, data) => data.set_text(path, -1))
} else {
  handle.drag_source_add_uri_targets()
  handle.connect('drag-data-get', (_handle, _context, data) =>
    data.set_uris([Gio.File.new_for_path(path).get_uri()]),
  )
}
handle.connect('drag-begin', (_handle, context) =>
  context.connect('action-changed', (_context, action) => print(action ? 'welcome' : 'refused')),
)
handle.connect('drag-end', (_handle, context) =>
  print(context.get_selected_action() & Gdk.DragAction.MOVE ? 'moved' : 'copied'),
)
window.add(handle)
window.move(Number(x), Number(y))
window.connect('map-event', () => print('there'))
window.show_all()
Gtk.main()
