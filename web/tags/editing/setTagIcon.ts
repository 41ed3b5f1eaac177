/*
 * Writes a tag's icon to the database before the root store, so a failed write leaves the store as
 * it was.
 */
import { DBUtil, storedTagPath } from '@web/data'
import { useRootStore } from '@web/store'

/** Stands for no icon. */
export const NO_ICON = -1

export async function setTagIcon(path: string, emoji: string | typeof NO_ICON): Promise<void> {
  const root = useRootStore()
  const tag_name = storedTagPath(path)
  await DBUtil.changeTagIcon(tag_name, emoji)
  root.setTagIconImmediate({ tag_name, emoji })
  if (emoji !== NO_ICON) root.set_recent_tags(emoji)
}
