import { safeFileName } from '@common/fileNames'

/** Long enough for the user to answer the question where to save. */
const KEPT_MS = 10 * 60_000

/** Hands the user a file, as a download. It needs no click before it. */
export function saveFile(content: Blob, name: string): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(content)
  link.download = safeFileName(name)
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), KEPT_MS)
}
