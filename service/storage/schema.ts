import type { Database } from './database'

/**
 * The history of the stored data, oldest step first. A step that has shipped is never changed: what comes
 * later is a new step. Times are Unix seconds, and 0 in `deleted_at` means "not deleted".
 */
const STEPS: readonly string[] = [
  `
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
]

export function upgradeSchema(database: Database): void {
  const { user_version: version } = database.get<{ user_version: number }>('PRAGMA user_version')!
  if (version > STEPS.length)
    throw new Error('This data was written by a newer version of the service. Update the program to open it.')
  if (version === STEPS.length) return
  database.write(() => {
    for (const step of STEPS.slice(version)) database.execute(step)
    database.execute(`PRAGMA user_version = ${STEPS.length}`)
  })
}
