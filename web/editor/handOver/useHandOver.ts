/** Moves an unsent memo from one window's editor to another's. The first keeps it until the second has taken it. */
import type { Editor } from '@tiptap/core'
import { nextTick, type ShallowRef } from 'vue'
import { DBUtil } from '@web/data'
import { snackbarService } from '@web/kit'
import { eventTracker } from '@web/services'
import { translate } from '@web/shell/i18n'
import type { Attachments } from '../attachments/useAttachments'
import type { MovedDraft } from '../editorProps'
import { replaceText } from '../engine/createEngine'
import { documentHtml, textLength } from '../engine/markup'
import type { WorkingCopy } from '../saving/useWorkingCopy'
import { detachDraft } from './detachDraft'

interface HandOver {
  editor: ShallowRef<Editor | undefined>
  copy: WorkingCopy
  attachments: Attachments
  isSaving: () => boolean
  /** Nothing was changed here while the other window took the memo. */
  onMoved: () => void
}

export function useHandOver({ editor, copy, attachments, isSaving, onMoved }: HandOver) {
  const { fileList } = attachments
  let detaching = false

  return {
    async detachToWindow() {
      const engine = editor.value
      if (!engine || isSaving() || detaching) return
      if (!attachments.areFilesReady.value) return attachments.tellWhatIsMissing()
      const { doc } = engine.state
      const files = [...fileList.value]
      detaching = true
      await copy.draft.flush()
      const { id } = copy.draft.name() ?? {}
      const isTaken = await detachDraft(documentHtml(doc), attachments.memoFiles(), id, engine.view.dom)
      detaching = false
      if (!isTaken) return void snackbarService.error(translate('floatWindow.transferFailed'))
      eventTracker.track('memo_editor_detach')
      const hasSameFiles =
        fileList.value.length === files.length && files.every((file, at) => fileList.value[at] === file)
      if (engine.isDestroyed || !engine.state.doc.eq(doc) || !hasSameFiles) return
      copy.giveUp()
      onMoved()
    },

    async receiveDraft({ content = '', files = [], draftKey }: MovedDraft) {
      const kept = draftKey ? await DBUtil.getDraftFiles(draftKey) : undefined
      const engine = editor.value
      // The other window keeps what this one does not take.
      if (!engine) throw new Error('The editor is gone')
      const { doc } = engine.state
      replaceText(engine, (textLength(doc) ? documentHtml(doc) : '') + content)
      attachments.addKept(kept?.files.length ? kept : { files: [...files] })
      engine.commands.focus('end')
      // The other window forgets its draft now.
      await nextTick()
      await copy.draft.flush()
    },
  }
}
