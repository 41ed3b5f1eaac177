/**
 * WebKit goes on writing where the caret is, also when a click on a control has taken the focus from there: keys
 * meant for a menu or a dialog would change the memo behind it. So a text without the focus takes nothing.
 */
function refuse(event: Event) {
  const place = event.target instanceof Element ? event.target : null
  const text = place?.closest('[contenteditable="true"]')
  if (!text || text.contains(document.activeElement)) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

export function protectUnfocusedText(): void {
  for (const change of ['beforeinput', 'paste', 'cut']) document.addEventListener(change, refuse, true)
}
