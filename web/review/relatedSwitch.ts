import { useRootStore } from '@web/store'

/** Whether related memos and the random walk are offered. */
export function hasRelatedMemos(): boolean {
  const root = useRootStore()
  return root.aiEnabled && root.zivoEnabled
}
