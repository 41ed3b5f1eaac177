/**
 * Pictures that only a page has: a card to share, or a photo that waits for its upload. They may be large, so one stays
 * in its page until the user has chosen to copy or save it. Then the page posts it, to an address that it alone knows
 * and that works once: as text it would take seconds.
 */
import Gio from 'gi://Gio'
import GLib from 'gi://GLib'
import type WebKit2 from 'gi://WebKit2?version=4.1'
import { callInPage } from './reader'
import type { Served } from './schemes'

const TAKEN_PICTURES = 'item://taken/'

/** For so many frames the menu of a picture waits at most: two seconds. */
const MOST_FRAMES = 120

/**
 * The address of the picture at a place of the page, "blob:" for one that only the page has. Lists show small pictures,
 * and name the address of the whole one beside theirs: empty while the page asks for it.
 */
export const findPicture = (view: WebKit2.WebView, x: number, y: number): Promise<string> =>
  callInPage(
    view,
    `
    globalThis.foundPicture = undefined
    const picture = document.elementsFromPoint(${x}, ${y}).find((element) => element instanceof HTMLImageElement)
    for (let frame = 0; picture?.dataset.whole === '' && frame < ${MOST_FRAMES}; frame++)
      await new Promise(requestAnimationFrame)
    const address = picture?.dataset.whole || picture?.currentSrc || ''
    if (!/^(blob|data):/.test(address)) return address
    // Read from now on: that takes a while, and its address may end while the menu is open.
    globalThis.foundPicture = fetch(address).then((response) => response.arrayBuffer())
    return 'blob:'`,
  )

export class PagePictures {
  private readonly awaited = new Map<string, Gio.File>()

  /** Brings the picture that was found last into a file of its own, and answers its path. */
  async take(view: WebKit2.WebView): Promise<string> {
    const name = GLib.uuid_string_random()
    const file = Gio.File.new_for_path(GLib.build_filenamev([GLib.get_tmp_dir(), name]))
    const address = TAKEN_PICTURES + name
    this.awaited.set(address, file)
    try {
      await callInPage(
        view,
        `
        const body = await globalThis.foundPicture
        const { ok } = await fetch('${address}', { method: 'POST', body })
        if (!ok) throw new Error('not taken')
        return ''`,
      )
    } finally {
      this.awaited.delete(address)
    }
    return file.get_path()!
  }

  /** Answers null where no picture is awaited. */
  receive(address: string, body: () => Gio.InputStream): Served | null {
    const file = this.awaited.get(address)
    this.awaited.delete(address)
    if (!file) return null
    const { CLOSE_SOURCE, CLOSE_TARGET } = Gio.OutputStreamSpliceFlags
    const output = file.replace(null, false, Gio.FileCreateFlags.PRIVATE, null)
    // The body is in memory already.
    output.splice(body(), CLOSE_SOURCE | CLOSE_TARGET, null)
    return { status: 200, headers: { 'access-control-allow-origin': 'kovra://.' }, body: { text: '' } }
  }
}
