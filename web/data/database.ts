/**
 * The local database. Every step of its schema stays here, so that a database of any age opens. A step
 * names only the tables that it adds or whose indexes it changes.
 */
import { Dexie, type Table } from 'dexie'
import { countMemos, emptyTotals, type CountRow } from './counts'
import { createChangeFeed, watchWrites, type ChangeFeed } from './changes'
import type {
  CachedVideo,
  ContentHistory,
  FileId,
  MemoAction,
  MemoFile,
  MemoHistoryEntry,
  MemoLink,
  MemoRecord,
  Tag,
  TagAction,
  TagInfo,
  TagSortEntry,
  TagTreeCache,
  WebLog,
  ZipCacheRow,
} from './records'

const DATABASE_NAME = 'kovra'

/** The last step below. */
export const SCHEMA_VERSION = 5

/** What the data layer remembers about the database itself. */
export interface Note {
  key: string
  value: unknown
}

/** Work that was not synced when another user signed in. It returns with its owner. */
export interface SetAsideWork {
  owner: number
  tables: {
    memos: MemoRecord[]
    memo_actions: MemoAction[]
    tag_actions: TagAction[]
    memo_content_histories: ContentHistory[]
    tagInfos: TagInfo[]
  }
}

export class LocalDatabase extends Dexie {
  declare memos: Table<MemoRecord, number>
  declare tags: Table<Tag, number>
  declare links: Table<MemoLink, number>
  declare files: Table<MemoFile, number>
  declare memo_actions: Table<MemoAction, number>
  declare tag_actions: Table<TagAction, number>
  declare memo_content_histories: Table<ContentHistory, number>
  declare tagInfos: Table<TagInfo, number>
  declare zipCache: Table<ZipCacheRow, number | string>
  declare history: Table<MemoHistoryEntry, number>
  declare tagSort: Table<TagSortEntry, number>
  declare tagTree: Table<TagTreeCache, number>
  declare webLogs: Table<WebLog, number>
  declare videoUploadSessions: Table<Record<string, unknown>, string>
  declare videoFileCache: Table<CachedVideo, FileId>
  declare notes: Table<Note, string>
  declare setAside: Table<SetAsideWork, number>
  declare counts: Table<CountRow, string>

  readonly changes: ChangeFeed = createChangeFeed()

  constructor(platform: { indexedDB: IDBFactory; IDBKeyRange: typeof IDBKeyRange }) {
    super(DATABASE_NAME, platform)
    declareSchema(this)
    this.on('populate', (transaction) => transaction.table('counts').add(emptyTotals()))
    this.use(watchWrites(this.changes.announce))
    this.use(countMemos())
  }
}

function declareSchema(database: Dexie): void {
  const memos =
    '++id, &slug, content, TAGS, links, source, created_at, created_at_long, deleted_at, ' +
    'deleted_at_long, updated_at, updated_at_long, file_ids, files, pin, linked_memos, backlinked_memos, ' +
    'showRelatedMemos, showRelatedMemosTip, local_updated_at, local_updated_at_long'
  const memoActions =
    '++id, slug, action_date, action, content, memo_created_at, source, file_ids, fail_count'

  database.version(2.7).stores({
    memos: memos.replace('TAGS', 'tags'),
    tags: '++id, &name, count, icon_type, icon_value, pin, latest_used_at, order',
    links: '++id, source, link',
    files: 'id, name, url, thumbnail_url, parent_slug, index',
    memo_actions: memoActions,
    tag_actions: '++id, tag_id, name, rename, icon_type, icon_value, pin, action, created_at',
    memo_content_histories: '++id, slug, hash, updated_at_long',
    tagInfos: 'id, &name, icon_type, icon_value, pin, updated_at, updated_at_long, order',
    zipCache: 'id, file, path',
  })
  database.version(3).stores({ history: '++id, slug, timestamp, content' })
  database.version(3.1).stores({ tagSort: '++id, name' })
  database.version(3.2).stores({ tagSort: '++id, name, order' })
  database.version(3.3).stores({ tagSort: '++id, name, order, old_name' })
  database.version(3.4).stores({ tagTreeName: '++id, name' })
  database.version(3.5).stores({ memos: `${memos.replace('TAGS', 'tags')}, is_first_screen_data` })
  // Now one entry for each tag of a memo.
  database.version(3.6).stores({ memos: `${memos.replace('TAGS', '*tags')}, is_first_screen_data` })
  database.version(3.7).stores({ tagTree: '++id, version, treeData, createdAt' })
  database.version(3.8).stores({
    memos: `${memos.replace('TAGS', '*tags')}, is_first_screen_data, memo_from`,
    memo_actions: `${memoActions}, memo_from`,
  })
  database.version(3.9).stores({ webLogs: '++id, level, source, created_at, created_at_long' })
  database.version(4).stores({ memo_content_histories: '++id, slug, hash, file_hash, updated_at_long' })
  database.version(4.1).stores({
    videoUploadSessions: 'requestId, sessionId, fingerprint, status',
    videoFileCache: 'fileId',
  })

  // Every index makes every write slower, and most served no query: whole texts stood in some. The two
  // pairs give the live memos, or the recycle bin, in the order of a list without reading the rest.
  database.version(SCHEMA_VERSION).stores({
    memos:
      '++id, &slug, fake_slug, *tags, pin, ' +
      '[deleted_at_long+created_at_long], [deleted_at_long+local_updated_at_long]',
    tags: '++id, &name, latest_used_at',
    files: 'id, parent_slug',
    memo_actions: '++id, slug, sent_at',
    tag_actions: '++id, tag_id',
    memo_content_histories: '++id, slug',
    tagInfos: 'id, &name, pin',
    zipCache: 'id',
    history: '++id, slug',
    tagSort: '++id, order',
    tagTree: '++id',
    tagTreeName: null,
    webLogs: '++id, created_at_long',
    notes: 'key',
    setAside: 'owner',
    counts: 'name',
  })
}
