/**
 * On Linux a click with the middle button pastes the text that is selected, in whatever program. For such a paste the
 * client's web view tells the page what was copied last instead: a password, perhaps. Only what it writes by itself into
 * a plain field is the right text. So fields that take pastes over let it write there first.
 */
import { onScopeDispose } from 'vue'
import { host, useListener } from '@web/services'

const MIDDLE = 1

/** Answers a function that takes such a paste over. Where it answers true, `insert` follows with the text. */
export function useSelectionPaste(): (event: ClipboardEvent, insert: (text: string) => void) => boolean {
  let click: MouseEvent | null = null
  let timer: number | undefined
  function onMouseUp(event: MouseEvent) {
    if (event.button !== MIDDLE || host.kind !== 'desktop' || host.shared.system !== 'linux') return
    click = event
    // The paste belongs to the click, and comes before anything else.
    timer = window.setTimeout(() => (click = null))
  }
  useListener(window, 'mouseup', onMouseUp, { capture: true })
  onScopeDispose(() => window.clearTimeout(timer))

  return (event, insert) => {
    const text = event.currentTarget
    if (!click || !(text instanceof HTMLElement)) return false
    const { clientX, clientY } = click
    pastePlainly(text, (pasted) => {
      // Only now: a text may be drawn anew when it loses the focus.
      const place = document.caretRangeFromPoint(clientX, clientY)
      if (place && text.contains(place.startContainer))
        getSelection()?.collapse(place.startContainer, place.startOffset)
      if (pasted) insert(pasted)
    })
    return true
  }
}

/** Lets the web view write what it pastes into a plain field beside the text, and hands that on. */
export function pastePlainly(text: HTMLElement, take: (pasted: string) => void): void {
  const field = document.createElement('textarea')
  field.style.cssText = 'position: fixed; left: -10000px; top: 10px'
  // Beside the text: a dialog keeps the focus inside.
  text.after(field)
  field.focus({ preventScroll: true })
  window.setTimeout(() => {
    text.focus({ preventScroll: true })
    field.remove()
    take(field.value)
  })
}
