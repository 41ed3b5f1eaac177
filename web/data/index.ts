/**
 * The local data of the page that is open. Views read and write it through `DBUtil` alone; the page
 * start binds it once, and tests make their own.
 */
import type { DataLayer, DBUtil as DBUtilType } from './client'

export { createClient, createDataLayer } from './client'
export type { Client, DataLayer } from './client'
export type { DraftName } from './drafts'
export type { MemoListQuery, MemoPage } from './queries/getMemos'
export { applyComplexFilters, type MemoFilter } from './queries/memoFilter'
export type { SortCondition } from './queries/memoOrder'
export type { MemoChoice } from './queries/memosInPages'
export type { MemoStatBreakdown, PeriodMemoStats } from './queries/memoStatistics'
export { isFileExpire } from './files/refreshFiles'
export type { NewMemo } from './memos/addMemo'
export { isMemoType, type MemoKind, type MemoType, memoTypes } from './memoTypes'
export { DATABASE_RELOAD_KEY } from './openDatabase'
export * from './records'
export { memoFromService } from './sync/serverRecords'
export { textsBetween, uniteWords } from './sync/uniteWords'
export * from './tags/tagContent'
export type { PinnedTag, TagListEntry } from './tags/tagList'
export { storedTagPath } from './tags/tagNames'
export type { VideoErrorCode } from './videos/videoRecords'

export let DBUtil: DBUtilType

/** Binds the name above. The page start calls it before the first view. */
export function usePageData(layer: DataLayer): void {
  DBUtil = layer.DBUtil
}
