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
import Soup from 'gi://Soup?version=3.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'
import type { GivenFile } from '../../../../common/host/pageMessages'
import type { SchemeAnswer } from '../protocol'

const GIVEN_FILES = 'item://given/'

const PICTURE_TIMEOUT_SECONDS = 30
const LONGEST_MARKUP = 100_000

type Source = { file: string } | { base64: string }

export class GivenFiles {
  private readonly byAddress = new Map<string, Source & { type: string }>()
  /** What the pointer carries over a view, as long as it has not left. */
  private readonly carried = new WeakMap<WebKit2.WebView, string[]>()
  /** The same for a picture of a web browser's page, which comes as markup. */
  private readonly carriedPicture = new WeakMap<WebKit2.WebView, string>()
  private readonly session = new Soup.Session({ timeout: PICTURE_TIMEOUT_SECONDS })

  /** Learns which files are dragged over the view. They are given only when the user drops them. */
  watch(view: WebKit2.WebView): void {
    view.connect('drag-data-received', (_view, context, _x, _y, data) => {
      const isFromOutside = !Gtk.drag_get_source_widget(context)
      if (!isFromOutside) return
      const addresses = data.get_uris()
      if (addresses?.length) this.carried.set(view, addresses)
      const picture = pictureIn(data.get_data())
      if (picture) this.carriedPicture.set(view, picture)
    })
  }

  async dropped(view: WebKit2.WebView): Promise<GivenFile[]> {
    const addresses = this.carried.get(view) ?? []
    this.carried.delete(view)
    const picture = this.carriedPicture.get(view)
    this.carriedPicture.delete(view)
    const files = await this.giveFiles(addresses)
    return files.length || !picture ? files : this.fetchPicture(picture)
  }

  /** Whether pictures of web pages come by the system's proxy. */
  useProxy(isUsed: boolean): void {
    this.session.proxy_resolver = isUsed
      ? Gio.ProxyResolver.get_default()
      : Gio.SimpleProxyResolver.new('direct://', null)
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

  /** The page itself may ask nobody but the service. */
  private async fetchPicture(address: string): Promise<GivenFile[]> {
    try {
      const message = Soup.Message.new('GET', address)!
      const bytes = await new Promise<GLib.Bytes>((resolve, reject) =>
        this.session.send_and_read_async(message, GLib.PRIORITY_DEFAULT, null, (_session, result) => {
          try {
            resolve(this.session.send_and_read_finish(result))
          } catch (error) {
            reject(error as Error)
          }
        }),
      )
      const type = message.get_response_headers().get_one('content-type')?.split(';')[0]?.trim() ?? ''
      if (message.get_status() !== Soup.Status.OK || !type.startsWith('image/')) return []
      const place = address.split(/[?#]/)[0]!.split('/').at(-1)!
      const name = GLib.uri_unescape_string(place, null) || 'image'
      const source = { type, base64: GLib.base64_encode(bytes.get_data()!) }
      return [{ name, type, lastModified: Date.now(), address: this.offer(name, source) }]
    } catch (error) {
      console.warn(`A dropped picture is out of reach: ${(error as Error).message}`)
      return []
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

/** The address of the picture that dragged markup consists of. Browsers write it in UTF-8 or UTF-16. */
function pictureIn(data: Uint8Array | null): string | null {
  if (!data?.length || data.length > LONGEST_MARKUP) return null
  const isWide = data[0] === 0xff && data[1] === 0xfe
  const markup = new TextDecoder(isWide ? 'utf-16le' : 'utf-8').decode(data)
  const [, address] = /<img\s[^>]*?src="(https?:[^"]+)"/i.exec(markup) ?? []
  const text = markup.replace(/<[^<>]*>/g, '').replace(/[\s\0\ufeff]/g, '')
  return address && !text ? address.replaceAll('&amp;', '&') : null
}
