import { batchesOf } from '@common/batches'
import type { DataContext } from '../context'
import { getTotals } from '../counts/readCounts'
import { getMemoIdsCreatedIn, getMemosByIds } from '../queries/memosInPages'

export interface TagNode {
  /** One part of a path. */
  name: string
  /** How many live memos carry the path down to here. */
  value: number
  children: TagNode[]
}

const BATCH = 1000

/**
 * All tags as a forest, in the order in which they first came into use. For tools that want the whole of it at once; the
 * sidebar has a tree of its own, which follows every change.
 */
export async function getAllTags(context: DataContext): Promise<{ tags: TagNode[] }> {
  // Counts first, where a database has none yet.
  await getTotals(context.database)
  const counts = new Map((await context.tagRows.read()).map(({ name, count }) => [name, count]))
  const roots: TagNode[] = []
  const seen = new Set<string>()
  const ids = (await getMemoIdsCreatedIn(context, -Infinity, Infinity)).reverse()
  for (const batch of batchesOf(ids, BATCH)) {
    if (seen.size >= counts.size) break
    for (const { tags } of await getMemosByIds(context, batch)) {
      for (const path of tags) {
        if (!seen.has(path)) plant(roots, path, counts)
        seen.add(path)
      }
    }
  }
  return { tags: roots }
}

function plant(siblings: TagNode[], path: string, counts: ReadonlyMap<string, number>): void {
  path.split('/').forEach((name, depth, names) => {
    let node = siblings.find((sibling) => sibling.name === name)
    if (!node) {
      const value = counts.get(names.slice(0, depth + 1).join('/')) ?? 0
      siblings.push((node = { name, value, children: [] }))
    }
    siblings = node.children
  })
}
