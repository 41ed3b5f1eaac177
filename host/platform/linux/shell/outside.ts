/** What the desktop does for the client outside its own windows. */
import Gdk from 'gi://Gdk?version=3.0'
import GdkPixbuf from 'gi://GdkPixbuf?version=2.0'
import Gio from 'gi://Gio'
import GLib from 'gi://GLib'
import Gtk from 'gi://Gtk?version=3.0'
import Notify from 'gi://Notify?version=0.7'
import type { Handlers } from '../link'
import type { ShellMessages } from '../protocol'
import type { Host } from './host'
import { printPdf } from './printing'
import { type BusObject, callBus } from './sessionBus'

export function outsideHandlers(host: Host) {
  Notify.init('kovra')
  /** A notice that nobody holds is forgotten before it can be clicked. */
  const notices = new Set<Notify.Notification>()
  return {
    'address.open': openAddress,
    'folder.show': async (path) =>
      (await selectInFileManager(path)) ||
      openAddress(Gio.File.new_for_path(GLib.path_get_dirname(path)).get_uri()),
    'notice.show': ({ key, title, body, icon, click }) => {
      const notice = new Notify.Notification({ summary: title, body: asNoticeText(body), icon_name: icon })
      const activate = () => void (notices.delete(notice) && host.tell('notice.activated', key))
      if (click !== null) notice.add_action('default', click, activate)
      notice.connect('closed', () => {
        if (click !== null && notice.get_closed_reason() === DISMISSED && isXfce()) activate()
        notices.delete(notice)
      })
      notices.add(notice)
      try {
        notice.show()
      } catch (error) {
        notices.delete(notice)
        console.warn('Nothing on this desktop shows notices:', (error as Error).message)
      }
    },
    'picture.copy': copyPicture,
    'pdf.print': printPdf,
    'text.copy': (text) => clipboard().set_text(text, -1),
  } satisfies Partial<Handlers<ShellMessages>>
}

/** Desktops that can show bold words take "<" and "&" for markup. */
const asNoticeText = (text: string) =>
  Notify.get_server_caps().includes('body-markup') ? GLib.markup_escape_text(text, -1) : text

/** Answers false for a picture in a format that this desktop can't read. */
function copyPicture(path: string): boolean {
  try {
    // Phones store most photos on their side, and note which way is up.
    const picture = GdkPixbuf.Pixbuf.new_from_file(path)!.apply_embedded_orientation()!
    clipboard().set_image(picture)
    return true
  } catch (error) {
    console.warn(`The picture can't be read: ${(error as Error).message}`)
    return false
  }
}

/** The user has closed the notice. */
const DISMISSED = 2

/** There a click beside the button only closes the notice, and nothing else closes it so. */
const isXfce = () => Notify.get_server_info()[1] === 'Xfce Notify Daemon'

const clipboard = () => Gtk.Clipboard.get(Gdk.Atom.intern('CLIPBOARD', false))

function openAddress(address: string): Promise<boolean> {
  const context = new Gio.AppLaunchContext()
  // The next start of the client empties its own folder for temporary files: other programs stay out of it.
  context.unsetenv('TMPDIR')
  return new Promise((resolve) =>
    Gio.AppInfo.launch_default_for_uri_async(address, context, null, (_source, result) => {
      try {
        resolve(Gio.AppInfo.launch_default_for_uri_finish(result))
      } catch {
        resolve(false)
      }
    }),
  )
}

const FILE_MANAGER: BusObject = {
  name: 'org.freedesktop.FileManager1',
  path: '/org/freedesktop/FileManager1',
}

function selectInFileManager(path: string): Promise<boolean> {
  const address = Gio.File.new_for_path(path).get_uri()
  return callBus(FILE_MANAGER, 'ShowItems', new GLib.Variant('(ass)', [[address], ''])).then(
    () => true,
    () => false,
  )
}
