import { keyCodeToName } from '@common/hotkeys'
import { WRITTEN_IN } from '@web/services/page/writing'
import { isShortened } from './links'
import { liftFirstItems, markItems } from './lists'
import { memoHtmlToPlainText } from './plainText'
import { toClipboardHtml } from './richClipboard'

/** What is selected, as the page shows it, but with whole addresses. */
function selectedMarkup(range: Range): string {
  const { commonAncestorContainer: around } = range
  // Of a list, the selection holds the items alone; of a single link, its text alone.
  const link = String(range) === around.textContent && around.parentElement?.closest('a[href]')
  const frame = link || (around instanceof Element && around.matches('ol, ul') && around)
  const container = document.createElement('div')
  const content = frame ? (frame.cloneNode(false) as Element) : container
  content.append(range.cloneContents())
  if (frame) container.append(content)
  // Between two cards stand the names of their buttons, which nobody sees as selected.
  for (const button of container.querySelectorAll('button')) button.remove()
  liftFirstItems(container)
  // The agent's answers don't note the numbers of their steps, as cards do.
  if (container.querySelector('ol[start]:not([data-list-layout])')) markItems(container)
  // A memo that is linked to shows as an icon.
  for (const link of container.querySelectorAll('a[href]'))
    if (isShortened(link) || link.querySelector('svg')) link.textContent = link.getAttribute('href')
  return container.innerHTML
}

/**
 * Copies a part of a memo, or drags it elsewhere, with its lists and marks, and as readable plain text. Editors do so by
 * themselves.
 */
export function copySelection(event: ClipboardEvent | DragEvent): void {
  const selection = getSelection()
  const place = selection?.anchorNode
  const element = place instanceof Element ? place : place?.parentElement
  if (event.defaultPrevented || !selection?.rangeCount || !element || element === document.body) return
  if (element.closest(WRITTEN_IN) || (event.target instanceof Element && event.target.closest(WRITTEN_IN)))
    return
  const isDrag = 'dataTransfer' in event
  // A link or a picture is dragged by itself.
  if (isDrag && !selection.containsNode(event.target as Node, true)) return
  const markup = selectedMarkup(selection.getRangeAt(0))
  const data = isDrag ? event.dataTransfer : event.clipboardData
  if (!data || !/<\w/.test(markup)) return
  data.setData('text/html', toClipboardHtml(markup))
  data.setData('text/plain', memoHtmlToPlainText(markup))
  if (!isDrag) event.preventDefault()
}

/** With nothing selected there is nothing to copy, but WebKit would empty the clipboard. */
export function keepClipboard(event: KeyboardEvent): void {
  const isCopy = (event.ctrlKey || event.metaKey) && keyCodeToName(event.keyCode) === 'C'
  const isField = event.target instanceof Element && event.target.matches('input, textarea')
  if (isCopy && !isField && getSelection()?.isCollapsed) event.preventDefault()
}
