import type { SchemaSteps } from '../storage/upgrade'

export const memoSchema: SchemaSteps = {
  'memos/created-as': `
    ALTER TABLE memos ADD COLUMN created_as TEXT NOT NULL DEFAULT '';
    CREATE UNIQUE INDEX memos_by_creation ON memos (account, created_as) WHERE created_as <> ''`,
}
