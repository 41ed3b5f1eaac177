import { defineStore } from 'pinia'
import { DBUtil } from '@web/data'
import { unescapeHtml } from '@web/services/text'
import { useRootStore } from '../root'
import { accountAge } from '../root/account'

/** How many tags are in use, every parent of a nested one included: "a/b" and "a/c" are three. */
function countTagPaths(tags: readonly { name: string; count?: number }[]): number {
  const paths = new Set<string>()
  for (const { name, count } of tags) {
    if (!count) continue
    const parts = unescapeHtml(name).split('/')
    parts.forEach((_, index) => paths.add(parts.slice(0, index + 1).join('/')))
  }
  return paths.size
}

/** How much the user has written. The numbers of the last start show at once, until they are read anew. */
export const useStatStore = defineStore('stat', {
  state: () => ({
    /** Memos by the day, "YYYY-MM-DD", on which they were written. */
    stats: null as Record<string, number> | null,
    memoCount: 0,
    tagCount: 0,
    /** The day on which the account was made is the first. */
    usedDayCount: 0,
  }),
  persist: {},
  actions: {
    async loadStat() {
      const [{ stats, memoCount }, tags] = await Promise.all([DBUtil.getStats(), DBUtil.getTags()])
      this.stats = stats
      this.memoCount = memoCount
      this.tagCount = countTagPaths(tags)
      this.usedDayCount = (accountAge(useRootStore().me) ?? -1) + 1
    },
  },
})
