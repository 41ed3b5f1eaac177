import { defineStore } from 'pinia'
import { DBUtil } from '@web/data'
import { ApiClient } from '@web/services'

interface TagTree {
  /** Tag paths in the user's order. */
  tag_tree: string[]
  /** Changes with the order; empty when there is none. */
  updated_at: string | number | null
}

/** The order in which the user put their tags, as the service last sent it. */
export const useTagSortStore = defineStore('tagSort', {
  state: () => ({ tagSort: [] as string[], updated_at: null as TagTree['updated_at'] }),
  persist: { pick: ['updated_at'] },
  actions: {
    /** Asks for the order, and gives a changed one to the local database, by which all lists sort. Null when it did not come. */
    async getTagSortData(): Promise<string[] | null> {
      const outcome = await ApiClient.get<TagTree>('/tag/tree', {}, { silent: 'failures' })
      if (outcome.kind !== 'done') return null
      const { tag_tree, updated_at } = outcome.data
      if (updated_at && updated_at !== this.updated_at) {
        this.tagSort = tag_tree
        // Only a stored order counts as known: otherwise it would never be tried again.
        if (await DBUtil.cacheTagSort(tag_tree)) this.updated_at = updated_at
      }
      return tag_tree
    },

    /** Replaces the order; an empty one stands for that of the names. Here it changes only once the service has it. */
    async saveTagSort(order: string[]): Promise<boolean> {
      const outcome = await ApiClient.post('/tag/tree', { tag_tree: order }, { silent: true })
      if (outcome.kind !== 'done') return false
      await DBUtil.cacheTagSort(order)
      this.tagSort = order
      // The next answer tells the service's new stamp.
      this.updated_at = null
      return true
    },
  },
})
