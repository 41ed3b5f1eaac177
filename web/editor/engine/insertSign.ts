import type { Editor } from '@tiptap/core'
import { blockText } from './changedRange'

/** Begins a tag or a memo link; its list opens as if the sign had been typed. */
export function insertSign({ state, view }: Editor, sign: '#' | '@'): void {
  const { $to, to } = state.selection
  const isInWord = /\S$/.test(blockText($to.parent, 0, $to.parentOffset))
  view.focus()
  view.dispatch(state.tr.insertText(isInWord ? ` ${sign}` : sign, to).scrollIntoView())
}
