import { DBUtil, storedTagPath } from '@web/data'
import { useSnackbar } from '@web/kit'
import { unescapeHtml } from '@web/services/text'
import { applyFilters } from '@web/shell/home'
import { translate } from '@web/shell/i18n'
import { useRootStore } from '@web/store'
import { isSameOrDescendantTag, validateTagPath } from '../tagPath'
import { openParents } from '../tree/openParents'

const MOST_PINNED_TAGS = 10

const pinnedRecords = (path: string) =>
  useRootStore().pinned_tags.filter(({ name }) => unescapeHtml(name) === path)

export const isTagPinned = (path: string): boolean => pinnedRecords(path).length > 0

export async function pinTag(path: string): Promise<void> {
  const root = useRootStore()
  const { error, success } = useSnackbar()
  if (validateTagPath(path) === 'empty')
    return void error(translate('components.TagTree.pin_tag_cannot_be_empty'))
  if (root.pinned_tags.length >= MOST_PINNED_TAGS)
    return void error(translate('components.TagTree.max_pinned_tag_count'))
  await DBUtil.pinTag(storedTagPath(path))
  await root.loadPinnedTags()
  success(translate('components.TagTree.pin_tag_success'))
}

export async function unpinTag(path: string): Promise<void> {
  // Older clients wrote some paths in another form: each record goes by the name that it has.
  for (const { name } of pinnedRecords(path)) await DBUtil.unpinTag(name)
  const root = useRootStore()
  await root.loadPinnedTags()
  const chosen = root.pinned_selected_tag
  if (chosen && isSameOrDescendantTag(chosen, path)) {
    // Its row among the pinned tags is gone: from now on the one among all tags is marked.
    root.setPinnedSelectedTag(null)
    root.setSelectedTag(chosen)
    openParents(chosen)
    applyFilters({ isSameList: true })
  }
  useSnackbar().success(translate('components.TagTree.unpin_tag_success'))
}
