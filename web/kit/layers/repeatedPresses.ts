/**
 * A double click belongs to what its first click found, and a held key to where it went down. Where a menu, a sheet or a
 * question has come or gone meanwhile, the rest would press whatever is there now: "Delete", or a day of the calendar.
 */
import { countSurfaceChanges } from './surfaceStack'

let clicked: { target: EventTarget | null; opened: number; closed: number } | undefined
let keyTarget: EventTarget | null

function refuse(event: Event) {
  event.preventDefault()
  event.stopImmediatePropagation()
}

function onClick(event: MouseEvent) {
  const { target, detail, type } = event
  const { opened, closed } = countSurfaceChanges()
  // Keys and scripts click without a number.
  if (detail <= 1 || !clicked) {
    if (type === 'click') clicked = { target, opened, closed }
  } else if (opened !== clicked.opened || (closed !== clicked.closed && target !== clicked.target))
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
