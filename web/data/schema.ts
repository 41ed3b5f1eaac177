/**
 * Every step that the tables have gone through, oldest first. A step names only the tables that it adds or
 * whose indexes it changes; none has rewritten stored rows.
 */
type Tables = Record<string, string | null>

const memosUntil5 = (tags: string, ...added: string[]) =>
  [
    '++id, &slug, content',
    tags,
    'links, source, created_at, created_at_long, deleted_at, deleted_at_long, updated_at, updated_at_long',
    'file_ids, files, pin, linked_memos, backlinked_memos, showRelatedMemos, showRelatedMemosTip',
    'local_updated_at, local_updated_at_long',
    ...added,
  ].join(', ')

const MEMO_ACTIONS = '++id, slug, action_date, action, content, memo_created_at, source, file_ids, fail_count'

export const SCHEMA_STEPS: readonly [version: number, tables: Tables][] = [
  [
    2.7,
    {
      memos: memosUntil5('tags'),
      tags: '++id, &name, count, icon_type, icon_value, pin, latest_used_at, order',
      links: '++id, source, link',
      files: 'id, name, url, thumbnail_url, parent_slug, index',
      memo_actions: MEMO_ACTIONS,
      tag_actions: '++id, tag_id, name, rename, icon_type, icon_value, pin, action, created_at',
      memo_content_histories: '++id, slug, hash, updated_at_long',
      tagInfos: 'id, &name, icon_type, icon_value, pin, updated_at, updated_at_long, order',
      zipCache: 'id, file, path',
    },
  ],
  [3, { history: '++id, slug, timestamp, content' }],
  [3.1, { tagSort: '++id, name' }],
  [3.2, { tagSort: '++id, name, order' }],
  [3.3, { tagSort: '++id, name, order, old_name' }],
  [3.4, { tagTreeName: '++id, name' }],
  [3.5, { memos: memosUntil5('tags', 'is_first_screen_data') }],
  // Now one entry for each tag of a memo.
  [3.6, { memos: memosUntil5('*tags', 'is_first_screen_data') }],
  [3.7, { tagTree: '++id, version, treeData, createdAt' }],
  [
    3.8,
    {
      memos: memosUntil5('*tags', 'is_first_screen_data', 'memo_from'),
      memo_actions: `${MEMO_ACTIONS}, memo_from`,
    },
  ],
  [3.9, { webLogs: '++id, level, source, created_at, created_at_long' }],
  [4, { memo_content_histories: '++id, slug, hash, file_hash, updated_at_long' }],
  [
    4.1,
    {
      videoUploadSessions: 'requestId, sessionId, fingerprint, status',
      videoFileCache: 'fileId',
    },
  ],
  // Every index makes every write slower, and most served no query: whole texts stood in some. The two
  // pairs give the live memos, or the recycle bin, in the order of a list without reading the rest.
  [
    5,
    {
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
      tagTree: null,
      tagTreeName: null,
      webLogs: '++id, created_at_long',
      notes: 'key',
      setAside: 'owner',
      counts: 'name',
    },
  ],
  [5.1, { drafts: 'key' }],
  [5.2, { videoFiles: 'key' }],
  [5.3, { renamedTags: 'name, at' }],
  [5.4, { pickedFiles: 'id' }],
]

export const SCHEMA_VERSION = SCHEMA_STEPS.at(-1)![0]

/** All tables as they are after the last step. */
export const currentTables = (): Tables => Object.assign({}, ...SCHEMA_STEPS.map(([, tables]) => tables))
