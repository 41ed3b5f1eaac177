/** Puts the caret where the user clicked to begin editing, and keeps that line under the pointer. */
import type { Editor } from '@tiptap/core'
import { TextSelection } from '@tiptap/pm/state'
import { clamp } from '@common/numbers'

/** The click, in the window and relative to the memo's text as it was shown. */
export interface ClickRelPos {
  relX: number
  relY: number
  clientX: number
  clientY: number
  /**
   * The paragraph that was hit: its place among all, and where it began in the shown text. Links above it take more
   * room in the editor, which writes them out.
   */
  paragraph?: { index: number; relY: number }
}

/** The line never hides right at an edge. */
const MARGIN = 8

function scrollContainer(element: Element): Element | null {
  for (let place = element.parentElement; place; place = place.parentElement)
    if (/auto|scroll/.test(getComputedStyle(place).overflowY) && place.scrollHeight > place.clientHeight)
      return place
  return null
}

export function placeCaretAtClick({ view }: Editor, click: ClickRelPos): void {
  const text = () => view.dom.getBoundingClientRect()
  const paragraph = click.paragraph && view.dom.querySelectorAll('p')[click.paragraph.index]
  const moved = paragraph ? paragraph.getBoundingClientRect().top - text().top - click.paragraph!.relY : 0
  const relY = click.relY + moved
  const container = scrollContainer(view.dom)
  if (container) {
    const { top, bottom } = container.getBoundingClientRect()
    const wanted = clamp(click.clientY, top + MARGIN, Math.max(top + MARGIN, bottom - MARGIN))
    container.scrollTop += text().top + relY - wanted
  }
  const { left, top, right, bottom } = text()
  const found = view.posAtCoords({
    left: clamp(left + click.relX, left + 1, right - 1),
    top: clamp(top + relY, top + 1, bottom - 1),
  })
  const { doc, tr } = view.state
  const selection = found ? TextSelection.near(doc.resolve(found.pos)) : TextSelection.atEnd(doc)
  view.dispatch(tr.setSelection(selection))
  view.dom.focus({ preventScroll: true })
}
