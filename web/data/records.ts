/**
 * The records of the local database. Dates come in pairs: text in local time, and a twin ending in
 * `_long` with whole Unix seconds. The twin decides; the text is written anew for display.
 */
import type { PlainFields } from '@common/memos/plainFields'

/** One memo. */
export interface MemoRecord extends Partial<PlainFields> {
  /** Given by the table. */
  id?: number
  /** The service's name for the memo, or one beginning with "local_" until the service knows it. */
  slug: string
  /** The local slug with which the memo was written here; views that still hold it find the memo. */
  fake_slug?: string
  /** The name under which a device sent it first, where the service keeps such names. See `sync/createdMemos.ts`. */
  created_as?: string
  /** HTML */
  content: string
  /** Tag paths in the content, without "#", parents included. */
  tags: string[]
  /** Web addresses in the content, in their order. */
  links?: string[]
  /** Memos that this one links to. Filled for display only. */
  linked_memos?: MemoRecord[]
  /** Live memos that link to this one. Filled for display only. */
  backlinked_memos?: MemoRecord[]
  created_at: string
  created_at_long: number
  /** The service's last version that is known here; absent while the service has none. */
  updated_at?: string | null
  updated_at_long?: number
  /** The last change made here, or the service's where that is later. */
  local_updated_at?: string
  local_updated_at_long?: number
  deleted_at?: string | null
  /** 0 while the memo is live. */
  deleted_at_long: number
  /** What is still being written about it here must not go with it: see `web/editor/saving/draftsOfDeleted.ts`. */
  is_deleted_elsewhere?: boolean
  /** Of a deleted memo: the slug of the copy that holds what was still written here. */
  continued_in?: string
  /** 0, or a weight: the heaviest stands first among the pinned. */
  pin: number
  file_ids?: FileId[]
  /** In their order; those not uploaded yet included. */
  files?: MemoFile[]
  /** Whether a change of this memo waits for the service. Set for display. */
  is_show_cloud?: boolean
  is_first_screen_data?: 0 | 1
}

export type FileId = number

/** One attachment of a memo. */
export interface MemoFile {
  /** The service's id, a local id, or 0 before the memo is first saved. */
  id: FileId
  name: string
  /** A signed address that expires; missing until the file is uploaded. */
  url?: string
  thumbnail_url?: string
  /** Where it lies in the service's object store. */
  path?: string
  /** What is said in a recording. */
  content?: string
  /** Begins with "image" or "record", or is "video". */
  type: string
  size?: number
  /** Length of a recording or video. */
  seconds?: number | null
  parent_slug?: string
  index?: number
  /** The picked file, until it is uploaded. */
  file?: Blob
  /** Names a video that waits on this device: it has no `file`, and lies in `videoFiles`. */
  videoRequestId?: string
  /** A small picture of such a video. */
  coverUrl?: string
  /** How often the service refused the upload. */
  refusals?: number
  /** Tells a picked file from all others, in all windows, also before it has an id. */
  uid?: string
}

/** A video as it was downloaded to be watched. */
export interface CachedVideo {
  fileId: FileId
  blob: Blob
  complete: true
  /** Epoch milliseconds; missing on the oldest. */
  cached_at?: number
}

/** One link found in a memo. */
export interface MemoLink {
  id?: number
  /** Slug of the memo that holds the link. */
  source: string
  /** Slug of the memo it leads to, or a web address. */
  link: string
}

export type MemoActionKind =
  'create' | 'edit' | 'edit_created_at' | 'delete' | 'force_delete' | 'restore' | 'pin' | 'unpin'

/** One change of a memo that the service does not have yet. */
export interface MemoAction extends Partial<PlainFields> {
  id?: number
  action: MemoActionKind
  /** Follows the memo when the service gives it a new slug. */
  slug: string
  content?: string
  /** Unix seconds: when the change was made. */
  action_date: number
  /** How often the service refused it. After five times it is given up. */
  fail_count?: number
  file_ids?: FileId[]
  /** An edit that was made with a connection: what others have written before is late news, and no conflict. */
  is_online?: true
  /** An edit that is there only for attachments that are not uploaded yet. */
  awaits_files?: true
  /** It belongs to a change of many memos, so whatever was written by itself is sent before it. */
  is_of_many?: true
  memo_created_at?: number
  pin?: number
  /** Unix seconds: the creation time that the user chose. */
  created_at?: number
  deleted_at?: string
  /**
   * Unix seconds: when it was last sent, or when a pull brought another version of the memo. As long as it is still
   * queued nobody knows whether the service has it. A create then holds what was sent, and is sent again like that.
   */
  sent_at?: number
  /** The name under which a create was sent. */
  created_as?: string
}

export type TagActionKind = 'pin' | 'unpin' | 'change_icon' | 'rename' | 'rename_in_order'

/** One change of a tag that the service does not have yet. */
export interface TagAction {
  id?: number
  action: TagActionKind
  /** The tag's path; for "rename" the old one. */
  name: string
  tag_id?: number | ''
  rename?: string
  order?: number
  icon_type?: string | null
  icon_value?: string | number
  fail_count?: number
}

/** How much one tag path is used. */
export interface Tag {
  id?: number
  name: string
  /** Live memos that carry the path. */
  count: number
  /** Unix seconds. */
  latest_used_at?: number
}

/** What the service keeps about one tag. */
export interface TagInfo {
  id: number
  name: string
  icon_type?: string | null
  /** An emoji, or -1 once it was cleared. */
  icon_value?: string | number
  pin?: 0 | 1
  updated_at?: string
  updated_at_long?: number
  order?: number
  /** Names that it had before, and those of tags that were merged into it, where others gave them up. */
  old_names?: string[]
  deleted_at?: string | null
}

/** A tag that got another name, here or on another device. Both names are as memos hold them. */
export interface RenamedTag {
  name: string
  now: string
  /** Epoch milliseconds; each is later than the one before. */
  at: number
}

/**
 * A version of a memo that the service holds or may hold, and that the text here already takes into
 * account. When the service shows it again, nobody else has changed the memo.
 */
export interface ContentHistory extends Partial<PlainFields> {
  id?: number
  slug: string
  hash: string
  content?: string
  /** The attachments that the service knows. */
  file_hash: string
  updated_at?: string | null
  /** It was sent, and no answer said whether it arrived. */
  is_sent?: true
}

/** One state of the editor, kept while a memo is being edited. */
export interface MemoHistoryEntry {
  id?: number
  slug: string
  /** HTML */
  content: string
  /** Epoch milliseconds. */
  timestamp: number
  /** The memo's text until another took its place as a whole. No state of the same minute hides it. */
  isReplaced?: true
  /** What took its place then. An edit that began before knows by it that nobody else wrote to the memo. */
  replacement?: string
}

/** What is unsaved of a text's files. */
export interface DraftFiles {
  /** Those that no memo has yet. */
  files: MemoFile[]
  /** Files of the edited memo that the user took out. */
  removed?: FileId[]
}

/** What the database has of a text that is being written. Its words are in local storage. */
export interface DraftRecord extends DraftFiles {
  /** The draft's id. Earlier versions had one row for all drafts of an editor, under the editor's key. */
  key: string
  /** The key of the editors that show the draft. */
  of?: string
  /** The last drafts that are over. */
  storedIds?: string[]
}

export interface ZipCacheRow {
  id: number | string
  file: unknown
  path: unknown
}

export interface TagSortEntry {
  id?: number
  name: string
  order: number
}

export interface WebLog {
  id?: number
  level: string
  source: string
  message: string
  meta: string
  /** ISO 8601 */
  created_at: string
  /** Epoch milliseconds. */
  created_at_long: number
}

/** Ids of at least this size were made here; the service's are far below. */
export const LEAST_LOCAL_ID = Number.MAX_VALUE / 2

/** Whether an attachment or tag got its id here and not from the service. */
export const isLocal = (id: number): boolean => id >= LEAST_LOCAL_ID

/** An id for a record that the service does not know yet, from a number of at least 0 and less than 1. */
export const localId = (random: number): number => Math.trunc(Number.MAX_VALUE * (0.5 + 0.5 * random))

const LOCAL_SLUG = 'local_'

/** Whether the service has not given the memo its own slug yet. */
export const isLocalSlug = (slug: string): boolean => slug.startsWith(LOCAL_SLUG)

export const localSlug = (now: number, suffix?: string | number | null): string =>
  LOCAL_SLUG + now + (suffix == null || suffix === '' ? '' : `_${suffix}`)

export const isLive = (memo: Pick<MemoRecord, 'deleted_at_long'>): boolean => !memo.deleted_at_long

/** When a memo was last changed, in Unix seconds. */
export function getMemoEditTimeLong(memo: MemoRecord, now: number): number {
  const times = [memo.local_updated_at_long, memo.updated_at_long, memo.created_at_long]
  const latest = Math.max(...times.map((time) => time ?? 0))
  return latest > 0 ? latest : Math.floor(now / 1000)
}
