import type { Editor } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { TextSelection, type Transaction } from '@tiptap/pm/state'
import { textsBetween, uniteWords } from '@web/data'
import { documentHtml } from '../engine/markup'
import { parseDocument } from '../engine/memoParser'

/**
 * Shows another text. What both have in common stays, and the caret in it. With the text `before` both were written on, what
 * was written here stays as well. Answers false where nobody can say how, and leaves the text alone.
 */
export function showText(
  { state, view, schema }: Editor,
  html: string,
  before?: string,
  { isUndoable = true } = {},
): boolean {
  let texts = [html]
  if (before !== undefined) {
    const asShown = (text: string) => documentHtml(parseDocument(text, schema))
    const own = documentHtml(state.doc)
    const united = uniteWords(asShown(before), own, asShown(html))
    if (united === null) return false
    // Each change of a place by itself leaves what lies between two, with the caret and what can be undone there.
    texts = textsBetween(own, united)
  }
  const { tr } = state
  for (const text of texts) replaceChanged(tr, parseDocument(text, schema))
  if (!tr.docChanged) return true
  const { head, $head } = state.selection
  if (tr.mapping.mapResult(head).deletedAcross)
    // Another device has made a list of the lines, or none.
    tr.doc.descendants((node, place) => {
      if (node.eq($head.parent)) tr.setSelection(TextSelection.create(tr.doc, place + 1 + $head.parentOffset))
    })
  // Behind a word, the caret goes on with what others wrote there, but not into a line that they began.
  else if (state.selection.empty && $head.nodeBefore?.isText) {
    const [place, behind] = [tr.mapping.map(head, -1), tr.mapping.map(head)]
    if (tr.doc.textBetween(place, behind, '\n', '\n').includes('\n'))
      tr.setSelection(TextSelection.near(tr.doc.resolve(place), -1))
  }
  view.dispatch(tr.setMeta('addToHistory', isUndoable))
  return true
}

/** A new item changes the numbers of all that follow. Nobody wrote in those. */
function withoutNumbers(node: Node): Node {
  if (node.isTextblock || node.isLeaf) return node
  const attributes = node.type.name === 'listItem' ? { ...node.attrs, marker: null } : node.attrs
  return node.type.create(attributes, node.children.map(withoutNumbers))
}

/** Replaces all from the first place that differs to the last one. */
function replaceChanged(transaction: Transaction, after: Node): void {
  const before = transaction.doc
  const [old, now] = [withoutNumbers(before).content, withoutNumbers(after).content]
  const from = old.findDiffStart(now)
  const end = old.findDiffEnd(now)
  if (from === null || !end) return
  // What repeats itself may count as common on both sides, and then the change may as well begin before it. A new line begins
  // between two others if it can, or else beside a word, and not inside one.
  const overlap = Math.max(0, from - Math.min(end.a, end.b))
  const depths = Array.from({ length: overlap + 1 }, (_, at) => {
    const { depth, textOffset } = before.resolve(from - overlap + at)
    return textOffset ? depth + 0.5 : depth
  })
  const start = from - overlap + depths.indexOf(Math.min(...depths))
  const rest = overlap - (from - start)
  transaction.replace(start, end.a + rest, after.slice(start, end.b + rest))
}
