/**
 * Page Down, the blank, End and the arrows scroll what the user is at: what has the focus, or else what was clicked last.
 * WebKit forgets that place as soon as the clicked element leaves the page, which in a long list it does after two
 * screens, and then the keys do nothing. So they are answered here, wherever nothing else has a use for them.
 */
import { WRITTEN_IN } from '@web/services/page/writing'
import { isComposing } from '../keyboard'
import { frontElement } from '../layers/surfaceStack'
import { glideBy, glideToEdge } from './glideBy'
import { canScroll, scrollersAround } from './scrollers'

const LINE = 64
/** What stays in sight as a page is turned. */
const KEPT_OF_PAGE = 64

/** The browser answers keys in these by itself, and behind an open menu nothing moves. */
const HAS_OWN_KEYS = `${WRITTEN_IN}, select, audio, video, [role="menu"], [role="listbox"]`
const PRESSED_BY_BLANK = 'button, summary, [role="button"], [role="treeitem"]'

/** From the element that was pressed last up to the document. */
let pressed: readonly EventTarget[] = []

function canMove(element: Element, direction: number): boolean {
  const { scrollTop, scrollHeight, clientHeight } = element
  return direction < 0 ? scrollTop > 0 : scrollHeight - clientHeight - scrollTop >= 1
}

/** The innermost around a place that can still move, as browsers choose it. */
function scrollerAround(place: Element | undefined, direction: number): Element | undefined {
  const around = scrollersAround(place)
  return around.find((element) => canMove(element, direction)) ?? around[0]
}

function largestIn(surface: Element): Element | undefined {
  const area = ({ clientWidth, clientHeight }: Element) => clientWidth * clientHeight
  return [...surface.querySelectorAll('.scrolls')].filter(canScroll).sort((a, b) => area(b) - area(a))[0]
}

function onKeyDown(event: KeyboardEvent) {
  const { key, shiftKey, ctrlKey, metaKey, altKey, repeat } = event
  const isBlank = key === ' '
  const direction = { ArrowUp: -1, ArrowDown: 1, PageUp: -1, PageDown: 1, Home: -1, End: 1 }[key] ?? 0
  if ((!direction && !isBlank) || event.defaultPrevented || isComposing(event)) return
  const isToEdge = key === 'Home' || key === 'End'
  // With Shift the others select text.
  if (altKey || metaKey || (ctrlKey && !isToEdge) || (shiftKey && !isBlank)) return

  const front = frontElement()
  const active = document.activeElement
  const focused = active && active !== document.body ? active : undefined
  if (focused?.closest(HAS_OWN_KEYS) || (isBlank && focused?.closest(PRESSED_BY_BLANK))) return

  const way = direction || (shiftKey ? -1 : 1)
  const isInFront = (target: EventTarget): target is Element =>
    target instanceof Element && target.isConnected && front.contains(target)
  const scroller = scrollerAround(focused ?? pressed.find(isInFront), way) ?? largestIn(front)
  if (!scroller) return
  event.preventDefault()
  if (isToEdge) glideToEdge(scroller, way < 0 ? 'start' : 'end')
  else
    glideBy(scroller, way * (key.startsWith('Arrow') ? LINE : scroller.clientHeight - KEPT_OF_PAGE), repeat)
}

export function answerScrollKeys(): void {
  window.addEventListener('pointerdown', (event) => (pressed = event.composedPath()), true)
  window.addEventListener('keydown', onKeyDown)
}
