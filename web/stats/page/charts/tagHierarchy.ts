import { unescapeHtml } from '@web/services/text'

export interface TagNode {
  /** The last part of its path. */
  name: string
  path: string
  /** Memos that carry it or one below it. */
  count: number
  children: TagNode[]
}

/** The tags in use as a tree, the most used first at every level. */
export function tagHierarchy(tags: readonly { name: string; count: number }[]): TagNode[] {
  const root: TagNode = { name: '', path: '', count: 0, children: [] }
  const nodes = new Map([['', root]])

  function nodeAt(path: string): TagNode {
    const known = nodes.get(path)
    if (known) return known
    // A path that begins with a slash has no levels.
    const cut = path.startsWith('/') ? -1 : path.lastIndexOf('/')
    const node: TagNode = { name: path.slice(cut + 1), path, count: 0, children: [] }
    nodes.set(path, node)
    nodeAt(path.slice(0, Math.max(cut, 0))).children.push(node)
    return node
  }
  for (const { name, count } of tags) if (count > 0) nodeAt(unescapeHtml(name)).count = count

  for (const { children } of nodes.values())
    children.sort((a, b) => b.count - a.count || a.name.localeCompare(b.name))
  return root.children
}

export const countLeaves = (nodes: readonly TagNode[]): number =>
  nodes.reduce((sum, { children }) => sum + (countLeaves(children) || 1), 0)
