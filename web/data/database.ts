import { Dexie, type Table } from 'dexie'
import { countMemos } from './counts/countMemos'
import { emptyTotals, type CountRow } from './counts/countRows'
import { createChangeFeed, watchWrites, type ChangeFeed } from './changes'
import { keepPickedFiles, type PickedFileRow } from './files/pickedFiles'
import type {
  CachedVideo,
  ContentHistory,
  DraftRecord,
  FileId,
  MemoAction,
  MemoFile,
  MemoHistoryEntry,
  MemoLink,
  MemoRecord,
  RenamedTag,
  Tag,
  TagAction,
  TagInfo,
  TagSortEntry,
  WebLog,
  ZipCacheRow,
} from './records'
import { currentTables, SCHEMA_VERSION } from './schema'
import type { VideoFileRow, VideoUploadSession } from './videos/videoRecords'

const DATABASE_NAME = 'kovra'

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
    /** Missing in what older versions set aside. */
    drafts?: DraftRecord[]
    history?: MemoHistoryEntry[]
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
  declare webLogs: Table<WebLog, number>
  declare videoUploadSessions: Table<VideoUploadSession, string>
  declare videoFiles: Table<VideoFileRow, string>
  declare videoFileCache: Table<CachedVideo, FileId>
  declare notes: Table<Note, string>
  declare setAside: Table<SetAsideWork, number>
  declare counts: Table<CountRow, string>
  declare drafts: Table<DraftRecord, string>
  declare renamedTags: Table<RenamedTag, string>
  declare pickedFiles: Table<PickedFileRow, string>

  readonly changes: ChangeFeed = createChangeFeed()

  constructor(platform: { indexedDB: IDBFactory; IDBKeyRange: typeof IDBKeyRange }) {
    super(DATABASE_NAME, platform)
    // The library compares these with the tables of a database of any age. Declaring the older versions too
    // would change nothing, and cost every page tens of milliseconds at its start.
    this.version(SCHEMA_VERSION).stores(currentTables())
    this.on('populate', (transaction) => transaction.table('counts').add(emptyTotals()))
    this.use(keepPickedFiles())
    this.use(watchWrites(this.changes.announce))
    this.use(countMemos())
  }
}
