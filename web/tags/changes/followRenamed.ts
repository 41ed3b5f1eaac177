/** Views of a tag go on with it under its new name. */
import { watch } from 'vue'
import { DBUtil } from '@web/data'
import { useBusEvents } from '@web/services'
import { applyFilters } from '@web/shell/home'
import { useRootStore } from '@web/store'
import { isSameOrDescendantTag, replaceTagPrefix } from '../tagPath'
import { openParents } from '../tree/openParents'

/** The tag can be seen at its new place, and what was open below it still is. */
export function keepRowsOpen(oldPath: string, newPath: string): void {
  const root = useRootStore()
  const moved = (paths: readonly string[]) =>
    paths
      .filter((path) => isSameOrDescendantTag(path, oldPath))
      .map((path) => replaceTagPrefix(path, oldPath, newPath))
  openParents(newPath)
  for (const path of moved(root.expandedTagValues)) root.addExpandedTagValue(path)
  for (const path of moved(root.expandedPinnedTagValues)) root.addExpandedPinnedTagValue(path)
}

/** Keeps showing the memos of the chosen tag when that is the moved one, or lies below it. */
export function followSelection(oldPath: string, newPath: string): void {
  const root = useRootStore()
  const { selected_tag, pinned_selected_tag } = root
  if (!isSameOrDescendantTag(root.chosenTag ?? '', oldPath)) return
  if (selected_tag) root.setSelectedTag(replaceTagPrefix(selected_tag, oldPath, newPath))
  if (pinned_selected_tag) root.setPinnedSelectedTag(replaceTagPrefix(pinned_selected_tag, oldPath, newPath))
  applyFilters({ isSameList: true })
}

/** For the list of a tag: it follows when the tag is renamed or moved elsewhere, or was before the list opened. */
export function useRenamedTags(): void {
  const root = useRootStore()
  function follow(from: string, to: string) {
    if (!isSameOrDescendantTag(root.chosenTag ?? '', from)) return
    keepRowsOpen(from, to)
    followSelection(from, to)
  }
  useBusEvents({ 'tag-renamed': ({ from, to }) => follow(from, to) })
  watch(
    () => root.chosenTag,
    async (chosen) => {
      const current = chosen && (await DBUtil.currentTagPath(chosen))
      if (current && current !== chosen && root.chosenTag === chosen) follow(chosen, current)
    },
    { immediate: true },
  )
}
