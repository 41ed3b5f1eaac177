/*
 * A single step lays down the tickets of accounts and the chats of tickets, with an index for each
 * of these links. Where foreign keys are enforced, deleting an account takes its tickets and their
 * chats along.
 */
import type { SchemaSteps } from '../storage/upgrade'

export const supportSchema: SchemaSteps = {
  'support/tickets': `
    CREATE TABLE support_tickets (
      order_no TEXT PRIMARY KEY,
      account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
      title TEXT NOT NULL,
      status TEXT NOT NULL DEFAULT 'open'
    );
    CREATE INDEX support_tickets_by_account ON support_tickets (account);
    CREATE TABLE support_chats (
      id INTEGER PRIMARY KEY,
      order_no TEXT NOT NULL REFERENCES support_tickets ON DELETE CASCADE,
      role TEXT NOT NULL,
      content TEXT NOT NULL,
      files TEXT NOT NULL,
      created_at INTEGER NOT NULL
    );
    CREATE INDEX support_chats_by_ticket ON support_chats (order_no)`,
}
