import type { CaretRhythm } from '../bridgeSetup'

const WRITABLE = 'input, textarea, [contenteditable="true"]'

/** Blinks the caret of the text that has the focus, and leaves it there once nobody has done anything for a while. */
export function blinkCaret({ intervalMs, restsAfterMs }: CaretRhythm): void {
  let timer: ReturnType<typeof setTimeout> | undefined
  let restsAt = 0
  /** The text whose caret is away just now. */
  let blinked: HTMLElement | null = null

  function show() {
    blinked?.style.removeProperty('caret-color')
    blinked = null
  }

  function blink() {
    const text = document.activeElement
    if (blinked) show()
    else if (performance.now() < restsAt && document.hasFocus() && text?.matches(WRITABLE)) {
      blinked = text as HTMLElement
      blinked.style.caretColor = 'transparent'
    } else return
    timer = setTimeout(blink, intervalMs)
  }

  /** Who writes or moves the caret always sees it. */
  function beginAnew() {
    show()
    clearTimeout(timer)
    restsAt = performance.now() + restsAfterMs
    timer = setTimeout(blink, intervalMs)
  }

  for (const name of ['keydown', 'mousedown', 'focusin', 'selectionchange'])
    window.addEventListener(name, beginAnew, { capture: true, passive: true })
  window.addEventListener('focus', beginAnew)
}
