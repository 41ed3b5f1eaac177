/*
 * Creates the tables for grants, personal tokens and webhooks, each in a step with its own key.
 * Their rows are declared to go with the account. An account has at most one grant per program and
 * one webhook, but may have many tokens.
 */
import type { SchemaSteps } from '../storage/upgrade'

export const connectionSchema: SchemaSteps = {
  'connections/grants': `CREATE TABLE oauth_grants (
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    client_id TEXT NOT NULL,
    authorized_at INTEGER NOT NULL,
    last_authorized_at INTEGER NOT NULL,
    PRIMARY KEY (account, client_id)
  )`,
  'connections/tokens': `CREATE TABLE static_tokens (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    name TEXT NOT NULL,
    prefix TEXT NOT NULL,
    digest TEXT NOT NULL UNIQUE,
    created_at INTEGER NOT NULL
  )`,
  'connections/webhooks': `CREATE TABLE webhooks (
    account INTEGER PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
    name TEXT NOT NULL UNIQUE,
    day TEXT NOT NULL DEFAULT '',
    written INTEGER NOT NULL DEFAULT 0
  )`,
}
