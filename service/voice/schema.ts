/*
 * Adds the column that keeps the transcript of a file.
 */
import type { SchemaSteps } from '../storage/upgrade'

export const voiceSchema: SchemaSteps = {
  'voice/transcripts': 'ALTER TABLE files ADD COLUMN content TEXT',
}
