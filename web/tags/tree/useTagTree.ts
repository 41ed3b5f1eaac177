import { computed, onMounted, onScopeDispose, shallowRef, toRaw, watch } from 'vue'
import { DBUtil } from '@web/data'
import { throttle, useBusEvents } from '@web/services'
import { useRootStore, useTagSortStore } from '@web/store'
import { linkTagNodes, pinnedTagNodes, tagNodes, type TagTreeNode } from '../tagTree'

/** A new tag shows at once; a sync that brings thousands of memos does not draw the tree for each. */
const CHANGES_GATHERED_MS = 100

/** All tags as a tree, and the pinned ones. They follow every change of a memo, in other windows too. */
export function useTagTree() {
  const root = useRootStore()
  const tagSort = useTagSortStore()
  const tagTree = shallowRef<readonly TagTreeNode[]>([])
  const pinnedTagTree = computed(() => pinnedTagNodes(root.pinned_tags, tagTree.value))

  let newest = 0
  async function build() {
    const number = ++newest
    const { nodes, uncounted } = tagNodes(toRaw(root.tags))
    const [order] = await Promise.all([
      DBUtil.getTagSort(),
      ...uncounted.map(async (node) => {
        node.count = await DBUtil.getMemoCountByTagName(node.value)
      }),
    ])
    // One sorting of all orders the siblings everywhere.
    await DBUtil.sortTags(nodes, order)
    if (number === newest) tagTree.value = linkTagNodes(nodes)
  }
  const show = () => void build().catch((error: unknown) => console.error('the tags were not sorted', error))
  watch([() => root.tags, () => tagSort.updated_at], show, { immediate: true })

  const read = (load: () => Promise<void>) => () =>
    void load().catch((error: unknown) => console.error('the tags were not read', error))
  const readPinned = read(root.loadPinnedTags)
  const readAll = read(() => Promise.all([root.loadTags(), root.loadPinnedTags()]).then(() => {}))
  const readSoon = throttle(readAll, CHANGES_GATHERED_MS)
  useBusEvents({ calcTagTree: () => readSoon(), calcPinnedTag: readPinned })
  onScopeDispose(readSoon.cancel)
  onMounted(readAll)

  return { tagTree, pinnedTagTree }
}
