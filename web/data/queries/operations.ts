/** What views read from the local database. */
import * as statistics from '../statistics'
import * as tagSort from '../tags/tagSort'
import * as tagList from '../tags/tagList'
import { sortTags } from '../tags/tagOrder'
import { getFilesBelow } from './filesInPages'
import { getMemos } from './getMemos'
import { getLatestUpdatedDesc } from './latestOfService'
import * as lookups from './lookups'
import { getMemoIds, getMemoIdsCreatedIn, getMemosByIds } from './memosInPages'
import { queryMemosWithString } from './quickSearch'
import { getDeletedMemos, listRecycle } from './recycleBin'

/**
 * Names must stay unique across the spread modules: a later spread or entry silently replaces an
 * earlier one of the same name. Whatever those modules export at runtime lands here too, so
 * exporting a helper there widens this object.
 */
export const reading = {
  ...lookups,
  ...statistics,
  ...tagSort,
  ...tagList,
  getDeletedMemos,
  getFilesBelow,
  getLatestUpdatedDesc,
  getMemos,
  getMemoIds,
  getMemoIdsCreatedIn,
  getMemosByIds,
  listRecycle,
  queryMemosWithString,
  sortTags,
}
