/**
 * The tags as a tree. Everything here is a plain function of the tags in use: nothing is read, nothing is
 * kept. Thousands of tags are built, searched and flattened in a few milliseconds.
 */
import type { TagListEntry } from '@web/data'
import { unescapeHtml } from '@web/services/text'
import { tagPrefixes } from './tagPath'

export interface TagTreeNode {
  /** What the row shows: the last part of the path, or all of it on a pinned row. */
  display: string
  /** The whole path, as users read it. */
  value: string
  parent_value: string | null
  /** The same as `value`: sorting goes by this field. */
  name: string
  children: TagTreeNode[]
  /** An emoji; an empty text or -1 for none. */
  icon: string | number
  /** Live memos that carry the tag or one below it. */
  count: number
  /** In search results: open for the sake of what was found below it. */
  _forceExpand?: boolean
}

type TagEntry = Pick<TagListEntry, 'name' | 'count' | 'icon_value'>

/** A path with those above it. One that begins with "/" has no empty tag at its top: "/a", "/a/b". */
const pathsOf = (path: string): string[] =>
  path.startsWith('/') ? tagPrefixes(path.slice(1)).map((prefix) => `/${prefix}`) : tagPrefixes(path)

const labelOf = (path: string): string => {
  const end = path.lastIndexOf('/')
  return end > 0 ? path.slice(end + 1) : path
}

/**
 * One node for each path in use and for each path above one, in the order in which they come. Nodes that no
 * memo carries by that name have no count yet: `isCounted` tells them apart.
 */
export function tagNodes(tags: readonly TagEntry[]): { nodes: TagTreeNode[]; uncounted: TagTreeNode[] } {
  const nodes = new Map<string, TagTreeNode>()
  const used = new Set<string>()
  for (const { name, count, icon_value } of tags) {
    const path = unescapeHtml(name)
    if (!path) continue
    let parent: string | null = null
    for (const value of pathsOf(path)) {
      if (!nodes.has(value))
        nodes.set(value, {
          display: labelOf(value),
          value,
          parent_value: parent,
          name: value,
          children: [],
          icon: '',
          count: 0,
        })
      parent = value
    }
    // Two ways to write one path, "a&amp;b" and "a&b", are one tag.
    const node = nodes.get(path)!
    node.count += count
    node.icon ||= icon_value ?? ''
    used.add(path)
  }
  const all = [...nodes.values()]
  return { nodes: all, uncounted: all.filter(({ value }) => !used.has(value)) }
}

/** Hangs each node below its parent, and answers those at the top. Siblings keep the order of the list. */
export function linkTagNodes(nodes: readonly TagTreeNode[]): TagTreeNode[] {
  const byPath = new Map(nodes.map((node) => [node.value, node]))
  for (const node of nodes) if (node.parent_value !== null) byPath.get(node.parent_value)!.children.push(node)
  return nodes.filter(({ parent_value }) => parent_value === null)
}

/** The pinned tags, each with what the tree holds below it. */
export function pinnedTagNodes(pinned: readonly TagEntry[], tree: readonly TagTreeNode[]): TagTreeNode[] {
  return pinned.map(({ name, count, icon_value }) => {
    const value = unescapeHtml(name)
    const { children = [] } = findTagNode(tree, value) ?? {}
    return { display: value, value, parent_value: '', name: value, children, icon: icon_value ?? '', count }
  })
}

function findTagNode(tree: readonly TagTreeNode[], path: string): TagTreeNode | undefined {
  let level = tree
  for (const value of pathsOf(path)) {
    const node = level.find((child) => child.value === value)
    if (!node || value === path) return node
    level = node.children
  }
  return undefined
}

/** What is left of the tree while the user searches tags: those that match, with what is above and below them. */
export function filterTagTree(tree: readonly TagTreeNode[], search: string): readonly TagTreeNode[] {
  const words = search.trim().toLowerCase()
  if (!words) return tree
  const filter = (nodes: readonly TagTreeNode[]): TagTreeNode[] =>
    nodes.flatMap((node) => {
      // The path holds the label, and the paths below a match hold the match.
      if (node.value.toLowerCase().includes(words)) return [node]
      const children = filter(node.children)
      return children.length ? [{ ...node, children, _forceExpand: true }] : []
    })
  return filter(tree)
}

/** A row of the tree as it shows, with its place among its siblings for screen readers. */
export interface TagRow {
  /** Its own even where a pinned tag stands below a pinned parent as well. */
  key: string
  node: TagTreeNode
  /** 1 at the top. */
  level: number
  position: number
  siblings: number
  isOpen: boolean
  /** It stands in the list of pinned tags itself, not below one of them. */
  isPinned: boolean
}

interface OpenRows {
  expanded: ReadonlySet<string>
  /** Given for the list of pinned tags, whose own rows open and close by themselves. */
  expandedPinned?: ReadonlySet<string>
}

/** The rows that show, from top to bottom. */
export function openTagRows(tree: readonly TagTreeNode[], { expanded, expandedPinned }: OpenRows): TagRow[] {
  const rows: TagRow[] = []
  const add = (nodes: readonly TagTreeNode[], level: number, above = '') =>
    nodes.forEach((node, index) => {
      const isPinned = !!expandedPinned && level === 1
      const isExpanded = (isPinned ? expandedPinned : expanded).has(node.value)
      const isOpen = node.children.length > 0 && (!!node._forceExpand || isExpanded)
      const key = `${above}${node.value}`
      rows.push({ key, node, level, position: index + 1, siblings: nodes.length, isOpen, isPinned })
      if (isOpen) add(node.children, level + 1, `${key} `)
    })
  add(tree, 1)
  return rows
}

/** Empty for a tag without one. The service writes -1 for that. */
export const emojiOf = ({ icon }: TagTreeNode): string => (icon && String(icon) !== '-1' ? String(icon) : '')
