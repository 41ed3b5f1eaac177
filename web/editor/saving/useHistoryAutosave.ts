import { onBeforeUnmount } from 'vue'
import type { Editor } from '@tiptap/core'
import { DBUtil } from '@web/data'
import { documentHtml } from '../engine/markup'

const AUTOSAVE_EVERY_MS = 2000

/** Keeps states of a memo that is being edited, so that the user can go back to them later. */
export function useHistoryAutosave() {
  let timer: number | undefined
  onBeforeUnmount(() => window.clearInterval(timer))

  return function startAutosave(editor: Editor, slug: string) {
    let kept = editor.state.doc
    let isWriting = false
    timer = window.setInterval(async () => {
      const { doc } = editor.state
      if (isWriting || editor.view.composing || doc.eq(kept)) return
      isWriting = true
      try {
        await DBUtil.insertHistory({ slug, content: documentHtml(doc), timestamp: Date.now() })
        kept = doc
      } catch (error) {
        console.error('A state of the memo was not kept', error)
      } finally {
        isWriting = false
      }
    }, AUTOSAVE_EVERY_MS)
  }
}
