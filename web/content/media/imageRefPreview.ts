/** The small picture that shows while the pointer rests on a figure reference. There is one in the page. */
import { clamp } from '@common/numbers'
import { floatingLayerZIndex } from '@web/kit'
import { closestImageRef, imageRefSeq } from '../text/imageRefs'
import './imageRefPreview.css'

const DELAY_MS = 120
const WIDTH = 240
const GREATEST_HEIGHT = 320
/** From the edges of the window, and from the reference. */
const MARGIN = 8
const GAP = 6

interface Preview {
  element: HTMLElement
  picture: HTMLImageElement
}

let preview: Preview | undefined
let anchor: HTMLElement | null = null
let timer: ReturnType<typeof setTimeout> | undefined

/** A finger covers what it points at. */
const canHoverPreview = (): boolean => window.matchMedia('(hover: hover) and (pointer: fine)').matches

function createPreview(): Preview {
  const element = document.createElement('div')
  element.className = 'kovra-img-ref-preview'
  element.ariaHidden = 'true'
  element.dataset.testid = 'image-ref-preview'
  const picture = document.createElement('img')
  picture.alt = ''
  element.append(picture)
  document.body.append(element)
  return { element, picture }
}

/** Only once the picture is there: its height says where it fits. */
function show() {
  if (!preview || !anchor?.isConnected) return
  const { left, top, bottom } = anchor.getBoundingClientRect()
  const height = Math.min(preview.element.offsetHeight, GREATEST_HEIGHT)
  const isBelow = bottom + GAP + height <= window.innerHeight - MARGIN || top - GAP - height < MARGIN
  const { style } = preview.element
  style.left = `${Math.round(clamp(left, MARGIN, window.innerWidth - WIDTH - MARGIN))}px`
  style.top = `${Math.round(isBelow ? bottom + GAP : top - GAP - height)}px`
  preview.element.classList.add('is-visible')
}

export function showImageRefPreview(reference: HTMLElement | null, address: string | undefined): void {
  if (!reference || !address) return hideImageRefPreview()
  if (reference === anchor || !canHoverPreview()) return
  hideImageRefPreview()
  anchor = reference
  timer = setTimeout(() => {
    if (anchor !== reference || !reference.isConnected) return
    preview ??= createPreview()
    const { element, picture } = preview
    element.style.zIndex = String(floatingLayerZIndex(reference, { normalOffset: 30 }))
    picture.onload = () => {
      if (anchor === reference) show()
    }
    if (picture.getAttribute('src') !== address) picture.src = address
    else if (picture.naturalWidth) show()
  }, DELAY_MS)
}

/** With a node, only the preview of a reference inside it. */
export function hideImageRefPreview(within?: Node | null): void {
  if (within && anchor?.isConnected && !within.contains(anchor)) return
  clearTimeout(timer)
  anchor = null
  preview?.element.classList.remove('is-visible')
}

/** For the element around a memo's text. `addressOf` knows the picture of each number. */
export function imageRefPreviewMouseOver(
  event: MouseEvent,
  container: Element | null,
  addressOf: (seq: number) => string | undefined,
): void {
  const reference = closestImageRef(event.target, container)
  if (reference) showImageRefPreview(reference, addressOf(imageRefSeq(reference)))
}

export function imageRefPreviewMouseOut(event: MouseEvent, container: Element | null): void {
  const reference = closestImageRef(event.target, container)
  if (reference && !reference.contains(event.relatedTarget as Node | null)) hideImageRefPreview()
}
