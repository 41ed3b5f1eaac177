/** How GTK hears what an input method writes. */
import GLib from 'gi://GLib'
import Gtk from 'gi://Gtk?version=3.0'

const WITHOUT_CARD = 'WEBKIT_DISABLE_DMABUF_RENDERER'

/**
 * GTK's module "xim" gives the web view a native surface as soon as somebody writes, and a web view that draws by
 * itself, without the way over a graphics card, never shows on that. GTK takes this module for Chinese, Japanese,
 * Korean and Thai unless the desktop names another. Must run before the first web view is made.
 */
export function suitInputModule(): void {
  if (!GLib.getenv(WITHOUT_CARD) || inputModule() !== 'xim') return
  GLib.unsetenv(WITHOUT_CARD)
  // Without this WebKit would try the card of a virtual machine after all.
  GLib.setenv('WEBKIT_DMABUF_RENDERER_FORCE_SHM', '1', true)
}

function inputModule(): string | null {
  const context = new Gtk.IMMulticontext()
  // It chooses its module when it is first needed.
  context.get_preedit_string()
  return context.get_context_id()
}
