/**
 * Pictures of elements, for everything that is shared as a card.
 *
 * Two rules for what is to be pictured, or the picture differs from it in the client's own web view: set it in
 * `--font-picture`, and give it no `box-shadow` (`filter: drop-shadow(…)` comes out right).
 */
import { PerfTimer } from '../analytics/measuring'
import { breathe } from '../pacing'
import { host } from '../pageServices'
import { readsDrawings } from './pictures'
import { pngFile } from './pngFile'
import { saveFile } from './saveFile'

/** A picture inside the element that takes longer to load stays empty. */
const IMAGE_TIMEOUT_MS = 10_000
const DRAWING_TIMEOUT_MS = 120_000
const IMPOSSIBLE_IN_XML = /[\u0000-\u0008\v\f\u000E-\u001F\uFFFE\uFFFF]/g
/** Height of what is drawn at once. */
const STRIP_PX = 400
const EMPTY_PICTURE = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'
/** Few programs show a higher picture. A longer element is pictured less sharply, but whole. */
const HIGHEST_PX = 32_000

/**
 * The gaps between Chinese and other letters. The library copies only what differs from an empty frame: both begin with
 * the spacing of the element, so that the parts of it that have none keep that.
 */
const SPACING = 'text-autospace'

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

const imageOf = (address: string): Promise<HTMLImageElement> =>
  new Promise((resolve, reject) => {
    const image = new Image()
    image.onload = () => resolve(image)
    image.onerror = () => reject(new Error('The picture could not be drawn'))
    image.src = address
  })

/**
 * Where the library looks up how elements look by themselves. Its own frame begins to load anew as soon as the page gets a
 * moment, and has no body then.
 */
function emptyFrame(spacing: string): HTMLIFrameElement {
  const frame = document.createElement('iframe')
  Object.assign(frame.style, { position: 'fixed', width: 0, height: 0, visibility: 'hidden' })
  frame.ariaHidden = 'true'
  document.body.append(frame)
  frame.contentDocument!.documentElement.style.setProperty(SPACING, spacing)
  return frame
}

/**
 * A page may be zoomed, as it is wherever the system's letters are large. Its picture is not, and has letters of slightly
 * other widths: a line that just fits would break. And the client's web view tells the sizes of shapes wrongly there.
 */
function undoZoom({ style, childElementCount }: HTMLElement | SVGElement): void {
  for (const size of ['cx', 'cy', 'r', 'rx', 'ry']) style.removeProperty(size)
  const isOneLine = parseFloat(style.height) < 1.5 * parseFloat(style.lineHeight)
  if (isOneLine && !childElementCount) style.setProperty('text-wrap-mode', 'nowrap')
}

/** Draws a strip at a time, so that the page answers in between however tall the picture is. */
async function* stripsOf(image: HTMLImageElement, width: number, height: number, background?: string) {
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = Math.min(STRIP_PX, height)
  const pen = canvas.getContext('2d', { willReadFrequently: true })!
  for (let top = 0; top < height; top += STRIP_PX) {
    const rows = Math.min(STRIP_PX, height - top)
    pen.clearRect(0, 0, width, rows)
    if (background) {
      pen.fillStyle = background
      pen.fillRect(0, 0, width, rows)
    }
    pen.drawImage(image, 0, -top, width, height)
    yield pen.getImageData(0, 0, width, rows).data
    await breathe()
  }
}

/**
 * In the client's window a long address would hold up each move of the pointer over the picture, and its menu by
 * seconds. Phones save a picture only by such a one.
 */
const addressOf = (picture: Blob) =>
  host.kind === 'desktop' ? URL.createObjectURL(picture) : dataAddressOf(picture)

/**
 * The element as it is laid out now, as the address of a PNG. Rejects when it can't be drawn. Revoke the address once
 * the picture is gone.
 */
export async function pictureOf(
  element: HTMLElement,
  { scale = 2, backgroundColor }: PictureOptions = {},
): Promise<string> {
  const [{ createContext, destroyContext, domToForeignObjectSvg }] = await Promise.all([
    import('modern-screenshot'),
    document.fonts.ready,
  ])
  // Not its box on the screen, which is another while a sheet grows into view.
  const { offsetWidth: width, offsetHeight: height } = element
  if (!width || !height) throw new Error('An element that is not shown has no picture')
  if (!readsDrawings()) throw new Error('This browser answers noise in place of what is drawn')
  const spacing = getComputedStyle(element).getPropertyValue(SPACING)
  PerfTimer.start('Canvas生成')
  const context = await createContext(element, {
    width,
    height,
    backgroundColor,
    style: { [SPACING]: spacing } as Partial<CSSStyleDeclaration>,
    timeout: DRAWING_TIMEOUT_MS,
    fetchFn: fetchPicture,
    onCloneEachNode(clone) {
      if (clone instanceof HTMLElement || clone instanceof SVGElement) undoZoom(clone)
      // Else the client's web view draws all but the photos, and decodes those for a next time that never comes.
      if (clone instanceof HTMLImageElement) clone.decoding = 'sync'
      return breathe()
    },
  })
  context.sandbox = emptyFrame(spacing)
  try {
    const drawing = new XMLSerializer().serializeToString(await domToForeignObjectSvg(context))
    await breathe()
    const file = new Blob([drawing.replace(IMPOSSIBLE_IN_XML, '')], { type: 'image/svg+xml;charset=utf-8' })
    const image = await imageOf(await dataAddressOf(file))
    const sharpness = Math.min(scale, HIGHEST_PX / height)
    const [wide, high] = [Math.floor(width * sharpness), Math.floor(height * sharpness)]
    return await addressOf(await pngFile(wide, high, stripsOf(image, wide, high, backgroundColor)))
  } finally {
    destroyContext(context)
    PerfTimer.end('Canvas生成')
  }
}

export const dataAddressOf = (content: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(content)
  })

async function pictureBlob(picture: string): Promise<Blob> {
  if (picture.startsWith('blob:')) return (await fetch(picture)).blob()
  // The page's policy lets nobody fetch a `data:` address.
  const text = atob(picture.slice(picture.indexOf(',') + 1))
  const bytes = new Uint8Array(text.length)
  for (let place = 0; place < text.length; place++) bytes[place] = text.charCodeAt(place)
  return new Blob([bytes], { type: /^data:([^;,]+)/.exec(picture)?.[1] })
}

export const savePicture = async (picture: string, name: string): Promise<void> =>
  saveFile(await pictureBlob(picture), name)

/**
 * Puts a PNG on the clipboard, and rejects when that is refused. Call it right at the click, with the promise of
 * the picture if it is not there yet: a moment later the web view no longer allows it.
 */
export async function copyPicture(picture: string | Promise<string>): Promise<void> {
  const blob = Promise.resolve(picture).then(pictureBlob)
  await navigator.clipboard.write([new ClipboardItem({ 'image/png': blob })])
}
