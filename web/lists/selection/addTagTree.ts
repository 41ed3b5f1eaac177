import { unescapeHtml } from '@web/services/text'

/** A tag to choose, and those below it. */
export interface TagNode {
  /** The whole path, as memos hold it: "R&amp;D/plans". */
  path: string
  /** Its last part, to be read. */
  name: string
  children: TagNode[]
}

const names = new Intl.Collator()

/** Parents are there even if no memo carries them alone. A "/" at the beginning belongs to the first part. */
export function buildAddTagTree(paths: readonly string[]): TagNode[] {
  const nodes = new Map<string, TagNode>()
  const roots: TagNode[] = []

  function nodeOf(path: string): TagNode {
    const known = nodes.get(path)
    if (known) return known
    const cut = path.lastIndexOf('/')
    const name = unescapeHtml(cut > 0 ? path.slice(cut + 1) : path)
    const node = { path, name, children: [] }
    nodes.set(path, node)
    const siblings = cut > 0 ? nodeOf(path.slice(0, cut)).children : roots
    siblings.push(node)
    return node
  }
  paths.filter(Boolean).forEach(nodeOf)
  for (const siblings of [roots, ...[...nodes.values()].map(({ children }) => children)])
    siblings.sort((a, b) => names.compare(a.name, b.name))
  return roots
}
