import { computed, shallowRef, toRaw, watch } from 'vue'
import { DBUtil } from '@web/data'
import { newerWins } from '@web/services'
import { useRootStore, useTagSortStore } from '@web/store'
import { linkTagNodes, pinnedTagNodes, tagNodes, type TagTreeNode } from '../tagTree'

/** All tags as a tree, and the pinned ones, as the root store holds them. */
export function useTagTree() {
  const root = useRootStore()
  const tagSort = useTagSortStore()
  const tagTree = shallowRef<readonly TagTreeNode[]>([])
  const pinnedTagTree = computed(() => pinnedTagNodes(root.pinned_tags, tagTree.value))

  const beginReading = newerWins()
  async function build() {
    const isNewer = beginReading()
    const { nodes, uncounted } = tagNodes(toRaw(root.tags))
    const [order] = await Promise.all([
      DBUtil.getTagSort(),
      ...uncounted.map(async (node) => {
        node.count = await DBUtil.getMemoCountByTagName(node.value)
      }),
    ])
    // The tags come in the order of their names. One sorting of all orders the siblings everywhere.
    if (order.length || uncounted.length) await DBUtil.sortTags(nodes, order)
    if (isNewer()) tagTree.value = linkTagNodes(nodes)
  }
  const show = () => void build().catch((error: unknown) => console.error('the tags were not sorted', error))
  watch([() => root.tags, () => tagSort.updated_at, () => tagSort.tagSort], show, { immediate: true })

  return { tagTree, pinnedTagTree }
}
