import { WRITTEN_IN } from '@web/services/page/writing'
import { memoHtmlToPlainText } from './plainText'
import { toClipboardHtml } from './richClipboard'

/** What is selected, as the page shows it. */
function selectedMarkup(range: Range): string {
  const { commonAncestorContainer: around } = range
  // Of a list, the selection holds the items alone.
  const isList = around instanceof Element && around.matches('ol, ul')
  const container = document.createElement('div')
  const content = isList ? (around.cloneNode(false) as Element) : container
  content.append(range.cloneContents())
  if (isList) container.append(content)
  // A memo that is linked to shows as an icon.
  for (const link of container.querySelectorAll('a[href]:has(svg)'))
    link.textContent = link.getAttribute('href')
  return container.innerHTML
}

/** Copies a part of a memo with its lists and marks, and as readable plain text. Editors copy by themselves. */
export function copySelection(event: ClipboardEvent): void {
  const selection = getSelection()
  const place = selection?.anchorNode
  const element = place instanceof Element ? place : place?.parentElement
  if (event.defaultPrevented || !selection?.rangeCount || !element || element === document.body) return
  if (element.closest(WRITTEN_IN) || (event.target instanceof Element && event.target.closest(WRITTEN_IN)))
    return
  const markup = selectedMarkup(selection.getRangeAt(0))
  if (!event.clipboardData || !/<\w/.test(markup)) return
  event.clipboardData.setData('text/html', toClipboardHtml(markup))
  event.clipboardData.setData('text/plain', memoHtmlToPlainText(markup))
  event.preventDefault()
}

/** With nothing selected there is nothing to copy, but WebKit would empty the clipboard. */
export function keepClipboard(event: KeyboardEvent): void {
  const isCopy = (event.ctrlKey || event.metaKey) && event.key.toLowerCase() === 'c'
  const isField = event.target instanceof Element && event.target.matches('input, textarea')
  if (isCopy && !isField && getSelection()?.isCollapsed) event.preventDefault()
}
