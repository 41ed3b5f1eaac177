import { DBUtil } from '@web/data'
import { useBusEvents } from '@web/services'

/**
 * For a view that holds memos and takes over what "memo-updated" tells of them. When so many have changed that nobody
 * tells of each, it is told of its own all the same.
 */
export const useHeldMemos = (slugs: () => readonly string[]): void =>
  useBusEvents({ 'many-memos-updated': () => void DBUtil.announceMemos(slugs()) })
