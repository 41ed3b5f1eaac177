/**
 * Whoever writes sees where, also when the window has changed its size: columns may stand below each other then, and the
 * text far out of sight. Somebody who has scrolled away from their text is left where they read.
 */
import { Extension } from '@tiptap/core'
import { Plugin } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'

/** The whole editor, its buttons too, as far as there is room. */
export const showEditor = ({ dom }: EditorView) =>
  dom.closest('.editor')?.scrollIntoView({ block: 'nearest' })

function keepCaretInSight(view: EditorView) {
  /** As of the last frame: when the window tells of its new size, the text has moved already. */
  let isInSight = true
  const sight = new IntersectionObserver((entries) => (isInSight = entries.at(-1)!.isIntersecting))
  sight.observe(view.dom)

  let frame = 0
  function onResize() {
    if (frame || !isInSight || !view.hasFocus()) return
    // The page answers to its new width first.
    frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => {
        frame = 0
        showEditor(view)
        view.dispatch(view.state.tr.scrollIntoView())
      })
    })
  }
  window.addEventListener('resize', onResize)
  return {
    destroy() {
      sight.disconnect()
      cancelAnimationFrame(frame)
      window.removeEventListener('resize', onResize)
    },
  }
}

export const CaretSight = Extension.create({
  name: 'caretSight',
  addProseMirrorPlugins: () => [new Plugin({ view: keepCaretInSight })],
})
