/**
 * Files that the user drops on a page or pastes into it. The web view hides them from the page, so the
 * page gets an address for each, which nobody can guess and which serves the file once. No other file
 * can be reached this way.
 */
import Gdk from 'gi://Gdk?version=3.0'
import type GdkPixbuf from 'gi://GdkPixbuf?version=2.0'
import Gio from 'gi://Gio'
import GLib from 'gi://GLib'
import Gtk from 'gi://Gtk?version=3.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'
import type { GivenFile } from '../../../../common/host/pageMessages'
import type { SchemeAnswer } from '../protocol'

const GIVEN_FILES = 'item://given/'

type Source = { file: string } | { base64: string }

export class GivenFiles {
  private readonly byAddress = new Map<string, Source & { type: string }>()
  /** What the pointer carries over a view, as long as it has not left. */
  private readonly carried = new WeakMap<WebKit2.WebView, string[]>()

  /** Learns which files are dragged over the view. They are given only when the user drops them. */
  watch(view: WebKit2.WebView): void {
    view.connect('drag-data-received', (_view, context, _x, _y, data) => {
      const isFromOutside = !Gtk.drag_get_source_widget(context)
      const addresses = isFromOutside ? data.get_uris() : null
      if (addresses?.length) this.carried.set(view, addresses)
    })
  }

  async dropped(view: WebKit2.WebView): Promise<GivenFile[]> {
    const addresses = this.carried.get(view) ?? []
    this.carried.delete(view)
    return this.giveFiles(addresses)
  }

  async pasted(): Promise<GivenFile[]> {
    const clipboard = Gtk.Clipboard.get(Gdk.Atom.intern('CLIPBOARD', false))
    const addresses = await new Promise<string[]>((resolve) =>
      clipboard.request_uris((_clipboard, found) => resolve(found ?? [])),
    )
    if (addresses.length > 0) return this.giveFiles(addresses)
    const picture = await new Promise<GdkPixbuf.Pixbuf | null>((resolve) =>
      clipboard.request_image((_clipboard, found) => resolve(found)),
    )
    if (!picture) return []
    const [, bytes] = picture.save_to_bufferv('png', [], [])
    const name = 'image.png'
    const type = 'image/png'
    const address = this.offer(name, { type, base64: GLib.base64_encode(bytes) })
    return [{ name, type, lastModified: Date.now(), address }]
  }

  /** Answers null for an address that was not given, or has been read. */
  serve(address: string): SchemeAnswer | null {
    const given = this.byAddress.get(address)
    this.byAddress.delete(address)
    if (!given) return null
    const { type, ...body } = given
    return {
      status: 200,
      headers: { 'content-type': type, 'access-control-allow-origin': 'kovra://.' },
      body,
    }
  }

  private async giveFiles(addresses: readonly string[]): Promise<GivenFile[]> {
    return addresses.flatMap((address) => {
      const file = Gio.File.new_for_uri(address)
      const path = file.get_path()
      if (!path || !GLib.file_test(path, GLib.FileTest.IS_REGULAR)) return []
      const information = file.query_info('standard::content-type,time::modified', 0, null)
      const name = GLib.path_get_basename(path)
      const type = Gio.content_type_get_mime_type(information.get_content_type() ?? '') ?? ''
      const lastModified = Number(information.get_attribute_uint64('time::modified')) * 1000
      return [{ name, type, lastModified, address: this.offer(name, { type, file: path }) }]
    })
  }

  private offer(name: string, source: Source & { type: string }): string {
    const address = `${GIVEN_FILES}${GLib.uuid_string_random()}/${encodeURIComponent(name)}`
    this.byAddress.set(address, source)
    return address
  }
}
