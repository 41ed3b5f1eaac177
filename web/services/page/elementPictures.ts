/**
 * Pictures of elements, for everything that is shared as a card.
 *
 * Two rules for what is to be pictured, or the picture differs from it in the client's own web view: set it in
 * `--font-picture`, and give it no `box-shadow` (`filter: drop-shadow(…)` comes out right).
 */
import { PerfTimer } from '../analytics/measuring'
import { saveFile } from './saveFile'

/** A picture inside the element that takes longer to load stays empty. */
const IMAGE_TIMEOUT_MS = 10_000
/** Without a graphics card a tall card takes ten seconds and more. One that is cut short would be blank. */
const DRAWING_TIMEOUT_MS = 120_000
const EMPTY_PICTURE = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'
/** Web views draw nothing onto a canvas that is higher. A longer element is pictured less sharply, but whole. */
const LARGEST_CANVAS_PX = 32_000

export interface PictureOptions {
  /** Pixels of the picture for one of the page. */
  scale?: number
  /** Fills what the element leaves clear, its rounded corners for instance. */
  backgroundColor?: string
}

async function fetchPicture(address: string): Promise<string> {
  try {
    const signal = AbortSignal.timeout(IMAGE_TIMEOUT_MS)
    const response = await fetch(address, { cache: 'force-cache', signal })
    return response.ok ? await dataAddressOf(await response.blob()) : EMPTY_PICTURE
  } catch (error) {
    console.warn('A picture is missing on a shared card', error)
    return EMPTY_PICTURE
  }
}

/** The element as it is laid out now, as the `data:` address of a PNG. Rejects when it can't be drawn. */
export async function pictureOf(
  element: HTMLElement,
  { scale = 2, backgroundColor }: PictureOptions = {},
): Promise<string> {
  const [{ domToPng }] = await Promise.all([import('modern-screenshot'), document.fonts.ready])
  // Not its box on the screen, which is another while a sheet grows into view.
  const { offsetWidth: width, offsetHeight: height } = element
  if (!width || !height) throw new Error('An element that is not shown has no picture')
  PerfTimer.start('Canvas生成')
  const picture = await domToPng(element, {
    width,
    height,
    scale: Math.min(scale, LARGEST_CANVAS_PX / height),
    backgroundColor,
    timeout: DRAWING_TIMEOUT_MS,
    fetchFn: fetchPicture,
  })
  const isCutShort = PerfTimer.end('Canvas生成') >= DRAWING_TIMEOUT_MS
  if (isCutShort || !picture.startsWith('data:image/png')) throw new Error('The picture could not be drawn')
  return picture
}

export const dataAddressOf = (content: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(content)
  })

/** The bytes of a `data:` address. The page's policy lets nobody fetch one. */
function pictureBlob(picture: string): Blob {
  const text = atob(picture.slice(picture.indexOf(',') + 1))
  const bytes = new Uint8Array(text.length)
  for (let place = 0; place < text.length; place++) bytes[place] = text.charCodeAt(place)
  return new Blob([bytes], { type: /^data:([^;,]+)/.exec(picture)?.[1] })
}

export const savePicture = (picture: string, name: string): void => saveFile(pictureBlob(picture), name)

/**
 * Puts a PNG on the clipboard, and rejects when that is refused. Call it right at the click, with the promise of
 * the picture if it is not there yet: a moment later the web view no longer allows it.
 */
export async function copyPicture(picture: string | Promise<string>): Promise<void> {
  const blob = Promise.resolve(picture).then(pictureBlob)
  await navigator.clipboard.write([new ClipboardItem({ 'image/png': blob })])
}
