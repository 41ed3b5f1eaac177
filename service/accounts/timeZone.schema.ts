import type { SchemaSteps } from '../storage/upgrade'

export const timeZoneSchema: SchemaSteps = {
  'accounts/time-zone': 'ALTER TABLE accounts ADD COLUMN time_zone TEXT',
}
