/**
 * The one tooltip of buttons: `data-tip="…"` on an element shows that text below it, while the pointer rests there
 * or the keyboard has led there. A finger has nothing to rest with. Inside `data-tips-above` it stands above, and inside
 * `data-tips-left`, a column at the right edge, beside.
 */
import { clamp } from '@common/numbers'
import './tooltips.css'

const SHOW_AFTER_MS = 300
const GAP = 6

let tip: HTMLElement | undefined
let owner: HTMLElement | null = null
let timer: number | undefined

function show(element: HTMLElement) {
  const text = element.dataset.tip
  // An open menu says more, and a title is the browser's to show.
  if (!text || !element.isConnected || element.title || element.ariaExpanded === 'true') return
  tip = Object.assign(document.createElement('div'), { className: 'tooltip-text', ariaHidden: 'true' })
  tip.dataset.text = text
  document.body.append(tip)
  const { left, width, top, bottom } = element.getBoundingClientRect()
  const { offsetWidth, offsetHeight } = tip
  const isLeft = !!element.closest('[data-tips-left]')
  const isBelow = !element.closest('[data-tips-above]') && bottom + GAP + offsetHeight < innerHeight
  const start = isLeft ? left - GAP - offsetWidth : left + (width - offsetWidth) / 2
  const beside = (top + bottom - offsetHeight) / 2
  tip.style.left = `${clamp(start, GAP, innerWidth - offsetWidth - GAP)}px`
  tip.style.top = `${isLeft ? beside : isBelow ? bottom + GAP : top - GAP - offsetHeight}px`
}

function hide() {
  clearTimeout(timer)
  tip?.remove()
}

function restOn(target: EventTarget | null) {
  const element = target instanceof Element ? target.closest<HTMLElement>('[data-tip]') : null
  if (element === owner) return
  hide()
  owner = element
  if (element) timer = window.setTimeout(() => show(element), SHOW_AFTER_MS)
}

const onPointer = ({ target, pointerType }: PointerEvent) => restOn(pointerType === 'touch' ? null : target)
const onTab = ({ key }: KeyboardEvent) => key === 'Tab' && restOn(document.activeElement)
const onLeave = () => restOn(null)

export function showTooltips(): void {
  document.addEventListener('pointerover', onPointer)
  document.addEventListener('keyup', onTab)
  document.documentElement.addEventListener('pointerleave', onLeave)
  for (const type of ['pointerdown', 'keydown', 'wheel'])
    document.addEventListener(type, hide, { capture: true, passive: true })
}

const hideTitle = ({ currentTarget }: Event) => void ((currentTarget as HTMLElement).title = '')

/**
 * Hears that the pointer has come to an element. Words in it that end in an ellipsis can then be read whole in a tooltip.
 * There is none for words that can be read anyhow, nor over a menu that the element has opened.
 */
export function showWholeIfCut({ currentTarget }: PointerEvent): void {
  const words = currentTarget as HTMLElement
  const cut = [words, ...words.children].filter(
    // An icon may reach over the edge as well.
    (line) => line.scrollWidth > line.clientWidth && getComputedStyle(line).textOverflow === 'ellipsis',
  )
  words.title =
    words.ariaExpanded === 'true' ? '' : cut.map(({ textContent }) => textContent.trim()).join('\n')
  words.addEventListener('pointerdown', hideTitle)
}
