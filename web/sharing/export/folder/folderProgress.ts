/**
 * How far an export into a folder has come. Which attachments are there is not noted: the folder itself says so, also
 * when the user goes on in another place, or has deleted something.
 */
import { asNumber, asText, storedValue } from '@web/store'

const progress = storedValue('exportFolderProgress', asNumber(0))
const total = storedValue('exportFolderTotal', asNumber(0))
const dirName = storedValue('exportFolderDirName', asText())

export const FolderExportProgress = {
  getDirName: () => dirName.read() ?? '',
  setDirName: dirName.write,
  hasPendingExport: () => progress.read() > 0 && progress.read() < total.read(),
  updateProgress(done: number, all: number) {
    progress.write(done)
    total.write(all)
  },
  cleanup() {
    for (const value of [progress, total, dirName]) value.remove()
  },
}
