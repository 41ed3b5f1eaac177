import type { SchemaSteps } from '../storage/upgrade'

/** What the names of these values begin with. The digest of a refresh token follows. */
export const ENDED_SESSION = 'ended-session '

export const endedSessionSchema: SchemaSteps = {
  // Until a session would have ended by itself, a page that still has its token can ask whether this is its service.
  'accounts/ended-sessions': `
  CREATE TRIGGER sessions_ended AFTER DELETE ON sessions BEGIN
    DELETE FROM service_values WHERE name GLOB '${ENDED_SESSION}*' AND CAST(value AS INTEGER) < unixepoch();
    INSERT OR REPLACE INTO service_values VALUES ('${ENDED_SESSION}' || OLD.refresh_digest, OLD.refresh_expires_at);
  END`,
}
