/** What a page gives to save: the user says where. */
import GLib from 'gi://GLib'
import type WebKit2 from 'gi://WebKit2?version=4.1'
import type { FileDialogSetup } from '../protocol'

export function offerDownloads(
  context: WebKit2.WebContext,
  chooseFiles: (setup: FileDialogSetup) => Promise<string[]>,
): void {
  context.connect('download-started', (_context, download) => {
    download.connect('decide-destination', (_download, name) => {
      const folder = GLib.get_user_special_dir(GLib.UserDirectory.DIRECTORY_DOWNLOAD)
      chooseFiles({ kind: 'save', name, folder: folder ?? undefined, parent: null }).then(
        ([path]) => {
          // The dialog has asked about a file that is there already.
          download.set_allow_overwrite(true)
          if (path) download.set_destination(path)
          else download.cancel()
        },
        () => download.cancel(),
      )
      // The download waits for the answer.
      return true
    })
  })
}
