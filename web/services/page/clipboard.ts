/** Copies a text. Rejects when the web view allows neither way. */
export async function copyPlainText(text: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text)
  } catch {
    // Missing on pages without a secure address, and refused where the page has just lost the focus.
    copyFromTextArea(text)
  }
}

/** Copies by the browser's own command, as if the user had: listeners for "copy" may change what is copied. */
export function copyFromTextArea(text: string): void {
  const area = document.createElement('textarea')
  area.value = text
  area.readOnly = true
  // Phones zoom in on anything smaller that takes the focus.
  area.style.cssText = 'position:fixed;left:-9999px;opacity:0;font-size:16px'
  const focused = document.activeElement
  document.body.append(area)
  try {
    area.select()
    if (!document.execCommand('copy')) throw new Error('execCommand copy failed')
  } finally {
    area.remove()
    if (focused instanceof HTMLElement) focused.focus()
  }
}
