import type { Node } from '@tiptap/pm/model'
import type { Transaction } from '@tiptap/pm/state'

/**
 * The part of the new document that a batch of transactions touched, or null. Whatever follows the text looks
 * only there: the work for a key must not grow with the memo.
 */
export function changedRange(transactions: readonly Transaction[]): { from: number; to: number } | null {
  let from = Infinity
  let to = -Infinity
  for (const { mapping, docChanged } of transactions) {
    if (!docChanged) continue
    for (const map of mapping.maps) {
      if (to >= from) [from, to] = [map.map(from, -1), map.map(to, 1)]
      map.forEach((_oldFrom, _oldTo, newFrom, newTo) => {
        from = Math.min(from, newFrom)
        to = Math.max(to, newTo)
      })
    }
  }
  return to >= from ? { from, to } : null
}

/** Visits the text blocks that touch a range. */
export function forEachTextBlock(
  doc: Node,
  { from, to }: { from: number; to: number },
  visit: (block: Node, start: number) => void,
): void {
  // Most keys change a single block: nothing else is looked at.
  const $from = doc.resolve(from)
  if ($from.parent.isTextblock && to <= $from.end()) return visit($from.parent, $from.start())
  doc.nodesBetween(Math.max(0, from - 1), Math.min(doc.content.size, to + 1), (node, position) => {
    if (node.isTextblock) visit(node, position + 1)
    return !node.isTextblock
  })
}

/** The text of a block with one character for each position, so that places in it are places in the document. */
export const blockText = (block: Node, from = 0, to = block.content.size): string =>
  block.textBetween(from, to, undefined, (leaf) => (leaf.type.name === 'hardBreak' ? '\n' : '\uFFFC'))
