/** The user's own order of tags. Only siblings change places: the tree keeps its shape. */
import { clamp } from '@common/numbers'
import type { TagRow, TagTreeNode } from '../tagTree'

/** All paths, each followed by those below it. */
export const flattenTags = (nodes: readonly TagTreeNode[]): string[] =>
  nodes.flatMap((node) => [node.value, ...flattenTags(node.children)])

/** The tree with a tag at another place among its siblings, counted from 0. */
export function moveTag(
  nodes: readonly TagTreeNode[],
  moved: TagTreeNode,
  to: number,
): readonly TagTreeNode[] {
  const from = nodes.findIndex(({ value }) => value === moved.value)
  if (from >= 0) return nodes.toSpliced(from, 1).toSpliced(to, 0, nodes[from]!)
  return nodes.map((node) =>
    moved.value.startsWith(`${node.value}/`)
      ? { ...node, children: [...moveTag(node.children, moved, to)] }
      : node,
  )
}

export interface DropPlace {
  /** The tag's place among its siblings once it is dropped. */
  to: number
  /** How many rows stand above the line that shows it. */
  line: number
}

/**
 * Where a dragged row would land with the pointer so many rows below the top: before or after the sibling that it is
 * over, with all that is open below that one. Null outside its parent.
 */
export function dropPlace(rows: readonly TagRow[], dragged: TagRow, depth: number): DropPlace | null {
  let start = clamp(Math.floor(depth), 0, rows.length - 1)
  while (rows[start]!.level > dragged.level) start--
  const sibling = rows[start]!
  if (sibling.node.parent_value !== dragged.node.parent_value) return null
  let end = start + 1
  while (end < rows.length && rows[end]!.level > dragged.level) end++
  const isAfter = depth >= (start + end) / 2
  const gap = sibling.position - (isAfter ? 0 : 1)
  return { to: gap >= dragged.position ? gap - 1 : gap, line: isAfter ? end : start }
}
