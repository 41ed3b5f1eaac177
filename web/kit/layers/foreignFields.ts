/**
 * Extensions of the browser bring fields of their own into the page, those of an assistant beside it for instance. They
 * lie in a shadow tree, and from outside nobody sees that somebody writes there: "?" would open a sheet, the blank scroll
 * the list, and an open sheet take the focus back. So the page's own listeners hear nothing of it.
 */
import { FOCUSABLE } from './surfaceStack'

/**
 * The root of a closed tree is hidden, but an empty element that can't have the focus by itself, and has it, must be
 * around one.
 */
const isAroundTree = (element: Element) =>
  element.shadowRoot !== null || !(element.hasChildNodes() || element.matches(FOCUSABLE))

function keepFromPage(event: Event) {
  if (event.target instanceof Element && isAroundTree(event.target)) event.stopPropagation()
}

export function leaveForeignFieldsAlone(): void {
  for (const type of ['keydown', 'focusin']) document.documentElement.addEventListener(type, keepFromPage)
}
