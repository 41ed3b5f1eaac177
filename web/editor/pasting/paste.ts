import type { Editor } from '@tiptap/core'
import { textLength } from '../engine/markup'
import { parseSlice } from '../engine/memoParser'
import { choosePaste, type Clipboard, holdsAddress } from './pasteRules'
import { mayHoldFiles, takeMedia } from '@web/content/media/takeFiles'

interface PasteTarget {
  addFiles: (files: File[]) => void
  /** Text came in, not files. */
  onText: () => void
  onTooLong: () => void
}

const PASTED = 'paste'

function insert({ state, view, schema }: Editor, html: string): void {
  let slice = parseSlice(html, schema)
  view.someProp('transformPasted', (transform) => void (slice = transform(slice, view, false)))
  view.dispatch(state.tr.replaceSelection(slice).setMeta('uiEvent', PASTED).scrollIntoView())
}

/** Takes a paste over, and answers whether it did. */
export function paste(editor: Editor, event: ClipboardEvent, target: PasteTarget): boolean {
  const read = (type: string) => event.clipboardData?.getData(type) ?? ''
  const clipboard = { text: read('text/plain'), html: read('text/html') }

  if (!holdsAddress(clipboard) && mayHoldFiles(event)) {
    void takeMedia(event).then((files) => {
      if (files.length) target.addFiles(files)
      else if (!editor.isDestroyed && clipboard.html) editor.view.pasteHTML(clipboard.html)
    })
    return true
  }

  return pasteText(editor, clipboard, target)
}

/** Answers whether the text is in the memo now, or too long for it. Else the engine's own way suits. */
function pasteText(editor: Editor, clipboard: Clipboard, target: PasteTarget): boolean {
  target.onText()
  const { selection, doc } = editor.state
  const isInLine =
    selection.$from.parent.content.size > selection.$to.parentOffset - selection.$from.parentOffset
  const choice = choosePaste(clipboard, { length: textLength(doc), isInLine })
  if (choice.as === 'nothing') target.onTooLong()
  if (choice.as === 'html') insert(editor, choice.html)
  if (choice.as === 'text') editor.view.pasteText(choice.text)
  return choice.as !== 'engine'
}

/** Pastes a text that comes without an event, at the caret of the page: the engine hears of that only later. */
export function pasteAtCaret(editor: Editor, text: string, target: PasteTarget): void {
  const { anchorNode, anchorOffset } = getSelection()!
  if (anchorNode && editor.view.dom.contains(anchorNode))
    editor.commands.setTextSelection(editor.view.posAtDOM(anchorNode, anchorOffset))
  if (!pasteText(editor, { text, html: '' }, target)) editor.view.pasteText(text)
}
