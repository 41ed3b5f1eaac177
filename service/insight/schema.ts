/*
 * Stores what users add to insights: perspectives of their own, scopes, and which reports were
 * seen. Custom ids start at 1001. The perspective of a scope has no foreign key, since it may be a
 * built-in one, which has no row here.
 */
import type { SchemaSteps } from '../storage/upgrade'

export const insightSchema: SchemaSteps = {
  'insight/perspectives': `
  CREATE TABLE custom_perspectives (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    title TEXT NOT NULL,
    description TEXT NOT NULL,
    prompt TEXT NOT NULL
  );
  -- The ids below belong to the built-in perspectives.
  INSERT INTO sqlite_sequence VALUES ('custom_perspectives', 1000);

  CREATE TABLE perspective_scopes (
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    perspective INTEGER NOT NULL,
    scope TEXT NOT NULL, -- as JSON
    PRIMARY KEY (account, perspective)
  ) WITHOUT ROWID;

  -- An insight is its job. Here stand those that the user has seen.
  CREATE TABLE viewed_insights (job INTEGER PRIMARY KEY REFERENCES jobs ON DELETE CASCADE);
  `,
}
