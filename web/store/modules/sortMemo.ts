import { defineStore } from 'pinia'
import { asOneOf, storedValue } from '../pageStorage'

const sortCondition = storedValue(
  'sortCondition',
  asOneOf(
    'sortedCreationTimesDesc',
    'sortedCreationTimesAsc',
    'sortedEditTimestampsDesc',
    'sortedEditTimestampsAsc',
  ),
)

/** By when memos were written or last changed, newest or oldest first. */
export type SortCondition = ReturnType<typeof sortCondition.read>

/** How every memo list is sorted. */
export const useSortMemoStore = defineStore('sortMemo', {
  state: () => ({ sortCondition: sortCondition.read() }),
  actions: {
    setSortCondition(condition: SortCondition) {
      this.sortCondition = condition
      sortCondition.write(condition)
    },
  },
})
