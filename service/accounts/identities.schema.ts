import type { SchemaSteps } from '../storage/upgrade'

export const identitySchema: SchemaSteps = {
  // Who somebody is at another company, and the account that this signs in to.
  'accounts/identities': `
  CREATE TABLE identities (
    party TEXT NOT NULL,
    subject TEXT NOT NULL, -- the company's name for the person
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    PRIMARY KEY (party, subject),
    UNIQUE (account, party)
  ) WITHOUT ROWID;`,

  'accounts/ticket-owners':
    'ALTER TABLE tickets ADD COLUMN account INTEGER REFERENCES accounts ON DELETE CASCADE',
}
