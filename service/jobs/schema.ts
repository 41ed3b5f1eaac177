import type { SchemaSteps } from '../storage/upgrade'

export const jobSchema: SchemaSteps = {
  'jobs/jobs': `
  CREATE TABLE jobs (
    id INTEGER PRIMARY KEY AUTOINCREMENT, -- never given twice: clients keep it
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    kind TEXT NOT NULL,
    key TEXT,
    status TEXT NOT NULL,
    input TEXT NOT NULL, -- as JSON, like progress and result
    progress TEXT NOT NULL DEFAULT 'null',
    result TEXT NOT NULL DEFAULT 'null',
    error TEXT,
    attempts INTEGER NOT NULL DEFAULT 1,
    created_at INTEGER NOT NULL,
    ended_at INTEGER
  );
  CREATE UNIQUE INDEX jobs_by_key ON jobs (account, kind, key);

  CREATE TABLE job_frames (
    job INTEGER NOT NULL REFERENCES jobs ON DELETE CASCADE,
    number INTEGER NOT NULL,
    event TEXT NOT NULL,
    data TEXT NOT NULL, -- as JSON
    PRIMARY KEY (job, number)
  ) WITHOUT ROWID;
  `,
}
