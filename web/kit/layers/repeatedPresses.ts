/**
 * A double click belongs to what its first click found, and a held key to where it went down. Where a menu, a sheet or a
 * question has come or gone meanwhile, the rest would press whatever is there now: "Delete", or a day of the calendar.
 * So it would where the button itself has turned into another: "Send" into "Stop". And where it took its row out of a
 * list, the next row's button has come to its place.
 */
import { countSurfaceChanges } from './surfaceStack'

interface Click {
  target: EventTarget | null
  control: Element | null
  /** What the control said that it does. */
  name: string
  opened: number
  closed: number
}
let clicked: Click | undefined
let keyTarget: EventTarget | null

function refuse(event: Event) {
  event.preventDefault()
  event.stopImmediatePropagation()
}

const controlOf = (target: EventTarget | null) =>
  target instanceof Element ? target.closest('button, [role="button"], [role="menuitem"]') : null
const nameOf = (control: Element | null) => control?.ariaLabel ?? control?.textContent.trim() ?? ''

function onClick(event: MouseEvent) {
  const { target, detail, type } = event
  const control = controlOf(target)
  const isAnother = control === clicked?.control && nameOf(control) !== clicked?.name
  // Whoever clicks on and on means the rows that come.
  const hasRowGone = detail === 2 && clicked?.control?.closest('li')?.isConnected === false
  const { opened, closed } = countSurfaceChanges()
  // Keys and scripts click without a number.
  if (detail <= 1 || !clicked) {
    if (type === 'click') clicked = { target, control, name: nameOf(control), opened, closed }
  } else if (
    isAnother ||
    hasRowGone ||
    opened !== clicked.opened ||
    (closed !== clicked.closed && target !== clicked.target)
  )
    refuse(event)
}

function onKeyDown(event: KeyboardEvent) {
  if (!event.repeat) keyTarget = event.target
  else if (event.target !== keyTarget && ['Enter', ' '].includes(event.key)) refuse(event)
}

export function protectFromRepeatedPresses(): void {
  // Going down alone would already give a button the focus, and the next blank would press it.
  for (const click of ['mousedown', 'click', 'dblclick'] as const)
    window.addEventListener(click, onClick, true)
  window.addEventListener('keydown', onKeyDown, true)
}

/**
 * Whether the click that is being answered is the second half of a double click. What the first half opened may still be
 * loading: closing it again was not meant.
 */
export function isSecondClick(): boolean {
  const { event } = window
  return event instanceof MouseEvent && event.type === 'click' && event.detail > 1
}
