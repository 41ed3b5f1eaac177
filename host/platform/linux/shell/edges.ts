/** Lets a window without a frame be resized at its edges: the page would get the clicks there. */
import Gdk from 'gi://Gdk?version=3.0'
import type Gtk from 'gi://Gtk?version=3.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'

/** How near to the edge the pointer must be, in pixels. */
const REACH = 5

type Side = -1 | 0 | 1

const EDGES: Readonly<Record<`${Side} ${Side}`, [edge: Gdk.WindowEdge, cursor: string] | null>> = {
  '-1 -1': [Gdk.WindowEdge.NORTH_WEST, 'nw-resize'],
  '0 -1': [Gdk.WindowEdge.NORTH, 'n-resize'],
  '1 -1': [Gdk.WindowEdge.NORTH_EAST, 'ne-resize'],
  '-1 0': [Gdk.WindowEdge.WEST, 'w-resize'],
  '0 0': null,
  '1 0': [Gdk.WindowEdge.EAST, 'e-resize'],
  '-1 1': [Gdk.WindowEdge.SOUTH_WEST, 'sw-resize'],
  '0 1': [Gdk.WindowEdge.SOUTH, 's-resize'],
  '1 1': [Gdk.WindowEdge.SOUTH_EAST, 'se-resize'],
}

export function resizeAtEdges(window: Gtk.Window, view: WebKit2.WebView): void {
  const side = (place: number, length: number): Side => (place < REACH ? -1 : place >= length - REACH ? 1 : 0)
  const edgeAt = (event: Gdk.Event) => {
    const [, x, y] = event.get_coords()
    const [width, height] = window.get_size()
    return EDGES[`${side(x, width)} ${side(y, height)}`]
  }
  let isAtEdge = false
  view.connect('motion-notify-event', (_view, motion) => {
    const edge = edgeAt(motion as unknown as Gdk.Event)
    // The page chooses the cursor everywhere else, and is not asked again until the pointer moves there.
    if (edge) view.get_window()!.set_cursor(Gdk.Cursor.new_from_name(view.get_display(), edge[1]))
    else if (isAtEdge) view.get_window()!.set_cursor(null)
    isAtEdge = edge !== null
    return isAtEdge
  })
  view.connect('button-press-event', (_view, press) => {
    const event = press as unknown as Gdk.Event
    const edge = edgeAt(event)
    if (!edge || event.get_button()[1] !== Gdk.BUTTON_PRIMARY) return false
    const [, x, y] = event.get_root_coords()
    window.begin_resize_drag(edge[0], Gdk.BUTTON_PRIMARY, x, y, event.get_time())
    return true
  })
}
