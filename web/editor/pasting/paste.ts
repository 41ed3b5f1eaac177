import type { Editor } from '@tiptap/core'
import { parseSlice, textLength } from '../engine/markup'
import { choosePaste, holdsAddress, isFromOffice } from './pasteRules'
import { mayHoldFiles, takeMedia } from './takeFiles'

interface PasteTarget {
  addFiles: (files: File[]) => void
  /** Text came in, not files. */
  onText: () => void
  onTooLong: () => void
}

const PASTED = 'paste'

function insert({ state, view, schema }: Editor, html: string): void {
  const change = state.tr.replaceSelection(parseSlice(html, schema))
  view.dispatch(change.setMeta('uiEvent', PASTED).scrollIntoView())
}

/** Takes a paste over, and answers whether it did. */
export function paste(editor: Editor, event: ClipboardEvent, target: PasteTarget): boolean {
  const read = (type: string) => event.clipboardData?.getData(type) ?? ''
  const clipboard = { text: read('text/plain'), html: read('text/html') }

  if (!holdsAddress(clipboard) && !isFromOffice(clipboard.html) && mayHoldFiles(event)) {
    void takeMedia(event).then((files) => {
      if (files.length) target.addFiles(files)
      else if (!editor.isDestroyed && clipboard.html) editor.view.pasteHTML(clipboard.html)
    })
    return true
  }

  target.onText()
  const choice = choosePaste(clipboard, textLength(editor.state.doc))
  if (choice.as === 'nothing') target.onTooLong()
  if (choice.as === 'html') insert(editor, choice.html)
  if (choice.as === 'text') {
    const change = editor.state.tr.replaceSelectionWith(editor.schema.text(choice.text))
    editor.view.dispatch(change.setMeta('uiEvent', PASTED).scrollIntoView())
  }
  return choice.as !== 'engine'
}
