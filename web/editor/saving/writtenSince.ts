import type { Fragment, Node } from '@tiptap/pm/model'

/** What one document has more than the one it grew from; null when they are equal. */
export function writtenSince(saved: Node, current: Node): Fragment | null {
  const from = saved.content.findDiffStart(current.content)
  const ends = saved.content.findDiffEnd(current.content)
  if (from === null || !ends) return null
  // "aa" grown to "aaa" is equal from both ends, further than there is text.
  const overlap = Math.max(0, from - Math.min(ends.a, ends.b))
  return current.slice(from, ends.b + overlap, true).content
}
