import { clickTag } from '@web/shell/home'
import { useRootStore } from '@web/store'

/** Shows all memos of a tag, whatever the filters were. */
export function showTag(tag: string): void {
  const root = useRootStore()
  root.resetFilter()
  root.setSelectedTag(tag.trim())
  clickTag()
}
