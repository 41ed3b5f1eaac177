/*
 * Gives tags a JSON list of former names, then turns ["work"] into [["work",""]], each name with
 * its renamer.
 */
import type { SchemaSteps } from '../storage/upgrade'

export const tagSchema: SchemaSteps = {
  'tags/old-names': "ALTER TABLE tags ADD COLUMN old_names TEXT NOT NULL DEFAULT '[]'",
  'tags/renamers': `UPDATE tags
    SET old_names = (SELECT json_group_array(json_array(value, '')) FROM json_each(tags.old_names))`,
}
