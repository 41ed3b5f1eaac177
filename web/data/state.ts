/** What one page keeps in memory about its data. Views read it as fields of `DBUtil`. */
export interface DataState {
  /** A sync runs in this page. */
  readonly isSyncing: boolean
  /** The page is offline: no sync starts. */
  readonly isOffline: boolean
  /** The database is being filled from the service for the first time. */
  readonly isInit: boolean
  /** Memos that syncs brought, and tags that changed, since the page last took notice and set 0. */
  updateMemoNum: number
  tagUpdated: number
  /** The storage is getting full: the next sync ends with a clean-up. */
  needClean: boolean
}
