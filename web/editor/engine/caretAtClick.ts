/** Puts the caret where the user clicked to begin editing, and keeps that line under the pointer. */
import type { Editor } from '@tiptap/core'
import { TextSelection } from '@tiptap/pm/state'

/** The click, in the window and relative to the memo's text as it was shown. */
export interface ClickRelPos {
  relX: number
  relY: number
  clientX: number
  clientY: number
}

/** The line never hides right at an edge. */
const MARGIN = 8

function scrollContainer(element: Element): Element | null {
  for (let place = element.parentElement; place; place = place.parentElement)
    if (/auto|scroll/.test(getComputedStyle(place).overflowY) && place.scrollHeight > place.clientHeight)
      return place
  return null
}

const clamp = (value: number, least: number, most: number) => Math.max(least, Math.min(value, most))

export function placeCaretAtClick({ view }: Editor, click: ClickRelPos): void {
  const text = () => view.dom.getBoundingClientRect()
  const container = scrollContainer(view.dom)
  if (container) {
    const { top, bottom } = container.getBoundingClientRect()
    const wanted = clamp(click.clientY, top + MARGIN, Math.max(top + MARGIN, bottom - MARGIN))
    container.scrollTop += text().top + click.relY - wanted
  }
  const { left, top, right, bottom } = text()
  const found = view.posAtCoords({
    left: clamp(left + click.relX, left + 1, right - 1),
    top: clamp(top + click.relY, top + 1, bottom - 1),
  })
  const { doc, tr } = view.state
  const selection = found ? TextSelection.near(doc.resolve(found.pos)) : TextSelection.atEnd(doc)
  view.dispatch(tr.setSelection(selection))
  view.dom.focus({ preventScroll: true })
}
