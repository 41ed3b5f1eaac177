/*
 * Both tables declare that their rows go when the account is deleted. The primary key of
 * imported_rows lets an account hold each mark once.
 */
import type { SchemaSteps } from '../storage/upgrade'

export const importSchema: SchemaSteps = {
  // A file is kept only while its task runs.
  'import/files': `CREATE TABLE import_files (
    id INTEGER PRIMARY KEY,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    bytes BLOB NOT NULL
  )`,
  'import/rows': `CREATE TABLE imported_rows (
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    mark TEXT NOT NULL,
    slug TEXT NOT NULL,
    PRIMARY KEY (account, mark)
  ) WITHOUT ROWID`,
}
