/** Files that are pasted or dropped. In a browser the event holds them, in the client's windows only the host. */
import { host } from '@web/services'

type Giving = ClipboardEvent | DragEvent

const dataOf = (event: Giving) => ('dataTransfer' in event ? event.dataTransfer : event.clipboardData)

/**
 * Whether an event may bring files. A window of the client only learns by asking the host: there, what comes
 * with a text is taken as text.
 */
export function mayHoldFiles(event: Giving): boolean {
  const data = dataOf(event)
  if (!data) return false
  const mayHold =
    host.kind === 'browser' ? data.files.length > 0 : !data.getData('text/plain') || isPictureOfPage(event)
  return mayHold && !('clipboardData' in event && isPictureOfWords(data.getData('text/html')))
}

/** Whether a copied picture only shows the words beside it: office programs add one to every text. */
const isPictureOfWords = (html: string): boolean =>
  /\S/.test(new DOMParser().parseFromString(html, 'text/html').body.textContent)

/** Whether a picture is dragged out of a web browser, which names its address as a text too. */
export function isPictureOfPage(event: Giving): boolean {
  if (!('dataTransfer' in event)) return false
  const { body } = new DOMParser().parseFromString(
    event.dataTransfer?.getData('text/html') ?? '',
    'text/html',
  )
  return !!body.querySelector('img[src^=http]') && !body.textContent.trim()
}

/** The pictures and videos among them. Ask while the event is being handled. */
export async function takeMedia(event: Giving): Promise<File[]> {
  const files = await host.filesOf(event)
  return files.filter(({ name, type }) => /^(image|video)\//i.test(type) || /\.(mp4|mov)$/i.test(name))
}
