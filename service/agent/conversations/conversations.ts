/*
 * Stores the agent's conversations and finds the responses that belong to them. Whole
 * conversations are read through one query, which takes a condition from its caller and works out
 * the last job, the running job and the number of responses from the response and job tables at
 * that moment. None of these three is stored in the conversation's own row, so they follow the
 * jobs by themselves. The time of the last change is stored, and decides the order of the results,
 * so code that changes a conversation has to touch it.
 */
import type { Backend } from '../../backend'
import { randomCharacters } from '../../random'

export type Channel = 'api' | 'cron'

export interface Conversation {
  id: string
  account: number
  channel: Channel
  title: string
  insight_id: string | null
  /**
   * The highest job number that counts as read. The conversation is unread while last_job is
   * greater.
   */
  read_through: number
  created_at: number
  updated_at: number
  response_count: number
  /** The jobs of the last response that has ended, and of the one that runs. */
  last_job: number | null
  active_job: number | null
}

/**
 * A subquery for the outer row, which it knows as own. The highest job number counts as the
 * newest, and the result is null where no job has such a status.
 */
const jobOf = (status: string) =>
  `(SELECT job FROM agent_responses JOIN jobs ON jobs.id = job
    WHERE conversation = own.id AND status ${status} ORDER BY job DESC LIMIT 1)`

/** An account's conversations, the last changed first. The condition's own values begin with the second. */
export function selectConversations(
  { database }: Backend,
  account: number,
  condition: string,
  values: (string | number)[] = [],
  { limit = 1, offset = 0 } = {},
): Conversation[] {
  // The condition becomes part of the SQL, so it must be fixed text with placeholders for its
  // values. It may name last_job, as SQLite accepts result names in WHERE. A limit of -1 means no
  // limit.
  return database.all<Conversation>(
    `SELECT *, ${jobOf("!= 'running'")} AS last_job, ${jobOf("= 'running'")} AS active_job,
       (SELECT count(*) FROM agent_responses WHERE conversation = own.id) AS response_count
     FROM agent_conversations AS own WHERE account = ? AND ${condition}
     ORDER BY updated_at DESC, rowid DESC LIMIT ? OFFSET ?`,
    [account, ...values, limit, offset],
  )
}

export const findConversation = (backend: Backend, account: number, id: string): Conversation | undefined =>
  selectConversations(backend, account, 'id = ?', [id])[0]

export const conversationOfInsight = (
  backend: Backend,
  account: number,
  insight: string,
): Conversation | undefined => selectConversations(backend, account, 'insight_id = ?', [insight])[0]

/** Answers its id. */
export function addConversation(
  backend: Backend,
  account: number,
  { channel, title, insight }: { channel: Channel; title: string; insight?: string },
): string {
  // The alphabet leaves out l, o, 0 and 1, which are easily mistaken for one another.
  const id = `conv_${randomCharacters(backend, 16, 'abcdefghijkmnpqrstuvwxyz23456789')}`
  backend.database.run(
    `INSERT INTO agent_conversations (id, account, channel, title, insight_id, created_at, updated_at)
     VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?6)`,
    [id, account, channel, title, insight ?? null, backend.now()],
  )
  return id
}

export function touchConversation({ database, now }: Backend, id: string): void {
  database.run('UPDATE agent_conversations SET updated_at = ? WHERE id = ?', [now(), id])
}

/** The jobs of a conversation's responses, the newest first. */
export const jobsOfConversation = (
  { database }: Backend,
  id: string,
  before = Number.MAX_SAFE_INTEGER,
  limit = -1,
): number[] =>
  database
    .all<{ job: number }>(
      'SELECT job FROM agent_responses WHERE conversation = ? AND job < ? ORDER BY job DESC LIMIT ?',
      [id, before, limit],
    )
    .map(({ job }) => job)
