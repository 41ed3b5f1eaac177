import type { SchemaSteps } from '../storage/upgrade'

export const tagSchema: SchemaSteps = {
  'tags/old-names': "ALTER TABLE tags ADD COLUMN old_names TEXT NOT NULL DEFAULT '[]'",
}
