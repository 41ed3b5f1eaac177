/**
 * The one tooltip of buttons: `data-tip="…"` on an element shows that text below it, while the pointer rests there
 * or the keyboard has led there. A finger has nothing to rest with. Inside `data-tips-above` it stands above.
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
  const isBelow = !element.closest('[data-tips-above]') && bottom + GAP + offsetHeight < innerHeight
  const centred = left + (width - offsetWidth) / 2
  tip.style.left = `${clamp(centred, GAP, innerWidth - offsetWidth - GAP)}px`
  tip.style.top = `${isBelow ? bottom + GAP : top - GAP - offsetHeight}px`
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
