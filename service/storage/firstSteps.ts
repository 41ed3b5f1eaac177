import type { SchemaSteps } from './upgrade'

/**
 * The tables on which all subjects build. Older versions counted these steps instead of naming them, so their
 * order is fixed and none joins them: a new step stands beside its subject. Times are Unix seconds, and 0 in
 * `deleted_at` means "not deleted".
 */
export const FIRST_STEPS: SchemaSteps = {
  accounts: `
  CREATE TABLE accounts (
    id INTEGER PRIMARY KEY,
    email TEXT NOT NULL COLLATE NOCASE UNIQUE,
    password TEXT NOT NULL,
    name TEXT NOT NULL,
    slug TEXT NOT NULL UNIQUE,
    language TEXT NOT NULL,
    created_at INTEGER NOT NULL,
    verifies_new_devices INTEGER NOT NULL DEFAULT 0
  );

  CREATE TABLE sessions (
    id INTEGER PRIMARY KEY,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    refresh_digest TEXT NOT NULL UNIQUE,
    refresh_expires_at INTEGER NOT NULL,
    device_id TEXT NOT NULL,
    device_model TEXT NOT NULL,
    platform TEXT NOT NULL,
    utc_offset INTEGER NOT NULL, -- minutes east; dates are told in the time of the device that asks
    created_at INTEGER NOT NULL
  );
  CREATE INDEX sessions_of_account ON sessions (account);

  CREATE TABLE access_tokens (
    digest TEXT PRIMARY KEY,
    session INTEGER NOT NULL REFERENCES sessions ON DELETE CASCADE,
    expires_at INTEGER NOT NULL
  ) WITHOUT ROWID;
  CREATE INDEX access_tokens_of_session ON access_tokens (session);

  -- Tokens of the older form, which the client trades for a session once.
  CREATE TABLE legacy_tokens (
    digest TEXT PRIMARY KEY,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE
  ) WITHOUT ROWID;

  CREATE TABLE settings (
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    type INTEGER NOT NULL,
    value TEXT NOT NULL, -- as JSON: numbers stay numbers
    PRIMARY KEY (account, type)
  ) WITHOUT ROWID;

  -- Whatever is valid for some minutes only: captchas, codes, challenges, repeated requests.
  CREATE TABLE tickets (
    kind TEXT NOT NULL,
    key TEXT NOT NULL,
    value TEXT NOT NULL,
    expires_at INTEGER NOT NULL,
    PRIMARY KEY (kind, key)
  ) WITHOUT ROWID;

  -- The service's own values, its secret for signatures for instance.
  CREATE TABLE service_values (name TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID;
  `,

  memos: `
  CREATE TABLE memos (
    id INTEGER PRIMARY KEY,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    slug TEXT NOT NULL,
    content TEXT NOT NULL,
    created_at INTEGER NOT NULL,
    updated_at INTEGER NOT NULL,
    deleted_at INTEGER NOT NULL DEFAULT 0,
    is_purged INTEGER NOT NULL DEFAULT 0,
    source TEXT NOT NULL,
    memo_from TEXT NOT NULL,
    pin INTEGER NOT NULL DEFAULT 0,
    files TEXT NOT NULL DEFAULT '[]' -- ids in their order, as JSON
  );
  CREATE UNIQUE INDEX memos_by_slug ON memos (account, slug);
  CREATE INDEX memos_by_change ON memos (account, updated_at, slug);

  -- Which memos link to which. The target may be unknown or gone.
  CREATE TABLE memo_links (
    source INTEGER NOT NULL REFERENCES memos ON DELETE CASCADE,
    target TEXT NOT NULL,
    PRIMARY KEY (source, target)
  ) WITHOUT ROWID;
  CREATE INDEX memo_links_by_target ON memo_links (target);

  -- What a memo was before a change of its text or its files.
  CREATE TABLE memo_versions (
    id INTEGER PRIMARY KEY,
    memo INTEGER NOT NULL REFERENCES memos ON DELETE CASCADE,
    content TEXT NOT NULL,
    files TEXT NOT NULL,
    changed TEXT NOT NULL, -- what the change was about: content, files or both
    written_at INTEGER NOT NULL,
    replaced_at INTEGER NOT NULL
  );
  CREATE INDEX memo_versions_of_memo ON memo_versions (memo);

  CREATE TABLE files (
    id INTEGER PRIMARY KEY,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    name TEXT NOT NULL,
    path TEXT NOT NULL,
    type TEXT NOT NULL,
    size INTEGER NOT NULL,
    seconds INTEGER
  );
  CREATE INDEX files_of_account ON files (account);

  -- The bytes behind the files, in parts: one value holds a photo easily, but no long video.
  CREATE TABLE stored_objects (
    path TEXT PRIMARY KEY,
    type TEXT NOT NULL,
    size INTEGER NOT NULL
  ) WITHOUT ROWID;
  CREATE TABLE object_parts (
    path TEXT NOT NULL REFERENCES stored_objects ON DELETE CASCADE,
    number INTEGER NOT NULL,
    bytes BLOB NOT NULL,
    PRIMARY KEY (path, number)
  );

  CREATE TABLE tags (
    id INTEGER PRIMARY KEY,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    name TEXT NOT NULL,
    icon TEXT, -- an emoji
    pin INTEGER NOT NULL DEFAULT 0,
    position INTEGER NOT NULL DEFAULT 0,
    updated_at INTEGER NOT NULL,
    deleted_at INTEGER NOT NULL DEFAULT 0
  );
  CREATE UNIQUE INDEX tags_by_name ON tags (account, name);
  CREATE INDEX tags_by_change ON tags (account, updated_at, id);

  CREATE TABLE tag_trees (
    account INTEGER PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
    paths TEXT NOT NULL, -- in the user's order, as JSON
    revision INTEGER NOT NULL
  );
  `,

  // Videos arrive in parts of the client's size, over days perhaps, and become a file without being copied.
  'files/videos': `
  CREATE TABLE objects (
    path TEXT PRIMARY KEY,
    type TEXT NOT NULL,
    size INTEGER NOT NULL,
    content TEXT NOT NULL, -- under which its parts are stored
    part_size INTEGER NOT NULL -- of all parts but the last
  ) WITHOUT ROWID;
  CREATE TABLE parts (
    content TEXT NOT NULL,
    number INTEGER NOT NULL,
    bytes BLOB NOT NULL,
    PRIMARY KEY (content, number)
  );
  INSERT INTO objects SELECT path, type, size, path, 1048576 FROM stored_objects;
  INSERT INTO parts SELECT path, number, bytes FROM object_parts;
  DROP TABLE object_parts;
  DROP TABLE stored_objects;

  ALTER TABLE files ADD COLUMN cover TEXT; -- the path of a video's picture

  CREATE TABLE video_uploads (
    id INTEGER PRIMARY KEY,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    request_id TEXT NOT NULL, -- the client's name for the upload
    name TEXT NOT NULL,
    path TEXT NOT NULL,
    cover_path TEXT NOT NULL,
    file INTEGER REFERENCES files, -- once it is complete
    UNIQUE (account, request_id)
  );
  `,

  // Small things that are kept for an account as its clients send them: the basket, the review, and the like.
  documents: `
  CREATE TABLE documents (
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    name TEXT NOT NULL,
    value TEXT NOT NULL, -- as JSON
    updated_at INTEGER NOT NULL,
    PRIMARY KEY (account, name)
  ) WITHOUT ROWID;
  `,
}
