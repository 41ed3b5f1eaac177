/*
 * Creates the tables for the agent's conversations, responses and scheduled tasks, as two named
 * steps of SQL. Conversations and tasks hang on an account and go when it is deleted. A response
 * only links a job to a conversation, so deleting either one removes the link.
 */
import type { SchemaSteps } from '../storage/upgrade'

/**
 * Since job is the primary key of agent_responses, a job answers in one conversation at most. The
 * UNIQUE pair allows one task per builtin_key and account, while tasks whose key is null don't
 * collide.
 */
export const agentSchema: SchemaSteps = {
  'agent/conversations': `
  CREATE TABLE agent_conversations (
    id TEXT PRIMARY KEY,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    channel TEXT NOT NULL, -- "api" for a chat, "cron" for what a task said
    title TEXT NOT NULL,
    insight_id TEXT, -- the insight that it continues
    read_through INTEGER NOT NULL DEFAULT 0, -- the job of the last response that the user has seen
    created_at INTEGER NOT NULL,
    updated_at INTEGER NOT NULL
  );
  CREATE INDEX agent_conversations_by_change ON agent_conversations (account, updated_at);

  -- Question, answer and frames stand in the job.
  CREATE TABLE agent_responses (
    job INTEGER PRIMARY KEY REFERENCES jobs ON DELETE CASCADE,
    conversation TEXT NOT NULL REFERENCES agent_conversations ON DELETE CASCADE
  );
  CREATE INDEX agent_responses_of_conversation ON agent_responses (conversation);
  `,
  'agent/tasks': `
  CREATE TABLE agent_tasks (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    builtin_key TEXT,
    title TEXT NOT NULL,
    prompt TEXT NOT NULL,
    status TEXT NOT NULL,
    schedule_type TEXT NOT NULL,
    schedule_expr TEXT NOT NULL,
    next_run_at INTEGER, -- null while it is off, and when it will never fire again
    planned_in TEXT, -- the time zone in which next_run_at was worked out
    UNIQUE (account, builtin_key)
  );
  CREATE INDEX agent_tasks_by_next_run ON agent_tasks (next_run_at);
  `,
}
