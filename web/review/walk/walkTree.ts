/**
 * The memos of one walk. A node never leaves the tree: a deleted memo only hides it, with all below it. So
 * undoing brings everything back in its place, and no memo can have come in a second time meanwhile.
 */
import { computed, shallowReactive, shallowRef } from 'vue'
import type { MemoRecord } from '@web/data'
import type { RecommendedMemo } from '../relatedMemos'

export interface WalkNode extends RecommendedMemo {
  readonly uid: number
  readonly parent: WalkNode | null
  readonly depth: number
  children: readonly WalkNode[]
  /** Of the request for its related memos. */
  expansion: 'idle' | 'pending' | 'failed'
}

interface Sources {
  /** Null when there was no answer. */
  fetchRelated: (memo: MemoRecord) => Promise<readonly RecommendedMemo[] | null>
  /** From 0 up to 1. */
  random: () => number
}

const FEWEST_CHILDREN = 5
const MOST_CHILDREN = 10
/** The focused node, its parent and its grandparent show all their children. */
const OPEN_LEVELS = 3

export function createWalkTree(start: MemoRecord, { fetchRelated, random }: Sources) {
  const nodes = new Map<string, WalkNode>()
  const deletedSlugs = shallowReactive(new Set<string>())

  function add({ memo, similarity }: RecommendedMemo, parent: WalkNode | null): WalkNode {
    const depth = parent ? parent.depth + 1 : 0
    const node: WalkNode = {
      uid: nodes.size,
      memo,
      similarity,
      parent,
      depth,
      children: [],
      expansion: 'idle',
    }
    nodes.set(memo.slug, shallowReactive(node))
    return nodes.get(memo.slug)!
  }

  const root = add({ memo: start, similarity: 0 }, null)
  const focused = shallowRef(root)
  /** From the root to the focused node. */
  const path = computed(() => {
    const steps: WalkNode[] = []
    for (let node: WalkNode | null = focused.value; node; node = node.parent) steps.unshift(node)
    return steps
  })
  const childrenOf = (node: WalkNode) => node.children.filter(({ memo }) => !deletedSlugs.has(memo.slug))

  /** What is seen, depth by depth. Each column holds children of the one node of the path before it. */
  const columns = computed(() => [
    [root],
    ...path.value.map((node, depth, steps) =>
      steps.length - depth <= OPEN_LEVELS ? childrenOf(node) : [steps[depth + 1]!],
    ),
  ])

  const needsExpanding = (node: WalkNode) => node.children.length === 0 && node.expansion !== 'pending'

  async function expand(node: WalkNode) {
    if (!needsExpanding(node)) return
    node.expansion = 'pending'
    const related = await fetchRelated(node.memo).catch(() => null)
    node.expansion = related ? 'idle' : 'failed'
    const count = FEWEST_CHILDREN + Math.floor(random() * (MOST_CHILDREN - FEWEST_CHILDREN + 1))
    const children: WalkNode[] = []
    for (const entry of related ?? []) {
      const { slug } = entry.memo
      if (children.length < count && !nodes.has(slug) && !deletedSlugs.has(slug))
        children.push(add(entry, node))
    }
    node.children = children
  }

  return {
    root,
    focused,
    path,
    columns,
    childrenOf,
    needsExpanding,
    expand,
    remove(slug: string) {
      deletedSlugs.add(slug)
      focused.value = path.value.find(({ memo }) => memo.slug === slug)?.parent ?? focused.value
    },
    slugs: () => [...nodes.keys()],
    restore: (slug: string) => void deletedSlugs.delete(slug),
    update(changed: MemoRecord) {
      // The start memo may get its slug from the service only now.
      const node = nodes.get(changed.slug) ?? nodes.get(changed.fake_slug ?? '')
      if (!node) return
      node.memo = { ...node.memo, ...changed }
      if (!nodes.has(changed.slug)) nodes.set(changed.slug, node)
    },
  }
}

export type WalkTree = ReturnType<typeof createWalkTree>
