/**
 * The engine selects with the mouse by itself, and knows only the part of the text that is in sight. While the pointer is
 * held above or below that part, the text scrolls here, and the selection goes on at its edge.
 */
import { Extension } from '@tiptap/core'
import { Plugin } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { clamp } from '@common/numbers'
import { scrollersAround } from '@web/kit'

/** The further the pointer is away, the faster the text scrolls: each time by this share of the way. */
const PACE = 0.25

function followSelecting(view: EditorView, press: MouseEvent) {
  if (press.button !== 0) return
  const listening = new AbortController()
  const { signal } = listening
  let pointer = press
  let frame = 0

  function scroll() {
    frame = 0
    const [scroller] = scrollersAround(view.dom)
    if (signal.aborted || !scroller) return
    const { top, bottom } = scroller.getBoundingClientRect()
    const edge = clamp(pointer.clientY, Math.max(0, top) + 1, Math.min(innerHeight, bottom) - 2)
    const way = pointer.clientY - edge
    if (!way) return
    scroller.scrollTop += Math.sign(way) * Math.ceil(Math.abs(way) * PACE)
    const { left, right } = view.dom.getBoundingClientRect()
    const clientX = clamp(pointer.clientX, left + 1, right - 2)
    view.dom.dispatchEvent(new MouseEvent('mousemove', { bubbles: true, buttons: 1, clientX, clientY: edge }))
    frame = requestAnimationFrame(scroll)
  }
  function onMove(event: MouseEvent) {
    if (!event.isTrusted) return
    pointer = event
    if (!event.buttons) listening.abort()
    else frame ||= requestAnimationFrame(scroll)
  }
  window.addEventListener('mousemove', onMove, { signal })
  for (const end of ['mouseup', 'dragstart', 'blur'])
    window.addEventListener(end, () => listening.abort(), { signal, capture: true })
}

export const SelectionScroll = Extension.create({
  name: 'selectionScroll',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: { handleDOMEvents: { mousedown: (view, event) => void followSelecting(view, event) } },
    }),
  ],
})
