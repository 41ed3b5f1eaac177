import type { SchemaSteps } from '../storage/upgrade'

export const noticeSchema: SchemaSteps = {
  // An id is never given twice: clients remember the newest that they have shown.
  'notices/notices': `
    CREATE TABLE notices (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
      content TEXT NOT NULL,
      created_at INTEGER NOT NULL,
      is_read INTEGER NOT NULL DEFAULT 0
    );
    CREATE INDEX notices_by_account ON notices (account)`,
}
