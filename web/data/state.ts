/** What one page keeps in memory about its data. Views read it as fields of `DBUtil`. */
export interface DataState {
  /** A sync runs in this page. */
  isSyncing: boolean
  /** A sync brings memos just now. Those still to come would keep the old name of a tag: none can change. */
  isPulling: boolean
  /** The page is offline: no sync starts. */
  readonly isOffline: boolean
  /** The database is being filled from the service for the first time. */
  isInit: boolean
  /** A newer version of the client has changed the database: this page can't use it. */
  isDatabaseNewer: boolean
  /** Memos deleted since the page last offered to undo it. */
  deletedSlugs: string[]
  /** The pinned tag that went with them, or an empty text. */
  deletedPinnedTag: string
  /** Cancels the work that this page does on a video, by its request id. */
  readonly runningVideos: Map<string, AbortController>
}
