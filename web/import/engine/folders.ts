import { host } from '@web/services'
import type { FileEntry } from './paths'

/** All files below a folder, with their paths from it. */
export interface Directory {
  name: string
  entries: FileEntry[]
}

export const supportsDirectoryPicker = (): boolean => 'webkitdirectory' in HTMLInputElement.prototype

function directoryOf(files: readonly File[]): Directory {
  const name = files[0]?.webkitRelativePath.split('/', 1)[0] ?? ''
  const entries = files.map((file) => ({
    path: file.webkitRelativePath.slice(name.length + 1),
    getFile: async () => file,
  }))
  return { name, entries }
}

/** Call it at once in a click. It fails with an "AbortError" when the user chooses nothing. */
export function pickDirectory(): Promise<Directory> {
  const input = Object.assign(document.createElement('input'), {
    type: 'file',
    hidden: true,
    webkitdirectory: true,
  })
  // By this the desktop program knows that its dialog must offer folders.
  if (host.kind === 'desktop') input.accept = 'inode/directory'
  document.body.append(input)
  return new Promise<Directory>((resolve, reject) => {
    input.addEventListener('change', () => resolve(directoryOf([...input.files!])))
    input.addEventListener('cancel', () => reject(new DOMException('No folder was chosen', 'AbortError')))
    input.click()
  }).finally(() => input.remove())
}
