/**
 * For `<input webkitdirectory>` the web view shows a dialog in which only files can be chosen. Given a folder, it lists
 * that by itself. So a page marks such an input with the type below, and we ask the user for the folder.
 */
import type WebKit2 from 'gi://WebKit2?version=4.1'

const FOLDER_TYPE = 'inode/directory'

export function offerFolderChoice(view: WebKit2.WebView, chooseFolder: () => Promise<string[]>): void {
  view.connect('run-file-chooser', (_view, request) => {
    if (!request.get_mime_types()?.includes(FOLDER_TYPE)) return false
    chooseFolder().then(
      // The web view decodes what it is given, as if it were an address.
      ([path]) => (path ? request.select_files([path.replaceAll('%', '%25')]) : request.cancel()),
      () => request.cancel(),
    )
    return true
  })
}
