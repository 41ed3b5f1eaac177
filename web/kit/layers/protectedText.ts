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

/** With the Insert key WebKit would lay black boxes over the next letters, and replace them. */
function keepLetters(event: KeyboardEvent) {
  if (event.key === 'Insert' && !event.shiftKey && !event.ctrlKey) event.preventDefault()
}

export function protectText(): void {
  for (const change of ['beforeinput', 'paste', 'cut']) document.addEventListener(change, refuse, true)
  document.addEventListener('keydown', keepLetters, true)
}
