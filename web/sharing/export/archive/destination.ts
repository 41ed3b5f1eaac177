/** Where the one file of an export goes. */
import { host, saveFile } from '@web/services'
import { cancelWith, writeThroughHost } from '../hostFiles'

/** Takes the archive, or the page that is to become a PDF. */
export type Destination = (content: Blob, onProgress: (share: number) => void) => Promise<void>

/** The client asks first, so that nobody has to stay for the end. Null when the user doesn't choose. */
export async function chooseDestination(name: string, signal: AbortSignal): Promise<Destination | null> {
  const asPdf = name.endsWith('.pdf')
  if (host.kind !== 'desktop') return asPdf ? printInBrowser : async (content) => saveFile(content, name)
  const { place, error } = await host.request('export:pickFile', { name })
  if (error) throw new Error(error)
  if (!place) return null
  cancelWith(signal, place.rootPath)
  return (content, onProgress) => writeThroughHost(place, content, { signal, onProgress, asPdf })
}

/** A browser makes PDF files in its print dialog alone. */
async function printInBrowser(page: Blob): Promise<void> {
  const frame = document.createElement('iframe')
  frame.sandbox.add('allow-same-origin', 'allow-modals')
  frame.className = 'visually-hidden'
  frame.ariaHidden = 'true'
  frame.tabIndex = -1
  frame.srcdoc = await page.text()
  await new Promise((resolve) => {
    frame.onload = resolve
    document.body.append(frame)
  })
  frame.contentWindow!.addEventListener('afterprint', () => setTimeout(() => frame.remove()))
  frame.contentWindow!.print()
}
