import { onBeforeUnmount } from 'vue'
import type { Editor } from '@tiptap/core'
import { DBUtil } from '@web/data'
import { documentHtml } from '../engine/markup'

const AUTOSAVE_EVERY_MS = 2000
/** Users choose among the states by the minute, so each minute keeps its last one alone. */
const ONE_STATE_EACH_MS = 60_000

/** Keeps states of a memo that is being edited, so that the user can go back to them later. */
export function useHistoryAutosave() {
  let timer: number | undefined
  onBeforeUnmount(() => window.clearInterval(timer))

  return function startAutosave(editor: Editor, slug: string) {
    let kept = editor.state.doc
    let isWriting = false
    let last: { id?: number; minute: number } = { minute: 0 }
    timer = window.setInterval(async () => {
      const { doc } = editor.state
      if (isWriting || editor.view.composing || doc.eq(kept)) return
      isWriting = true
      try {
        const timestamp = Date.now()
        const minute = Math.floor(timestamp / ONE_STATE_EACH_MS)
        const id = minute === last.minute ? last.id : undefined
        last = { minute, id: await DBUtil.insertHistory({ id, slug, content: documentHtml(doc), timestamp }) }
        kept = doc
      } catch (error) {
        console.error('A state of the memo was not kept', error)
      } finally {
        isWriting = false
      }
    }, AUTOSAVE_EVERY_MS)
  }
}
