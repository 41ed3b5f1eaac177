/**
 * Clients pull what changed after the newest change they know, and times are whole seconds. So no change may be dated
 * before one that is stored, even when this machine's clock was set back, nor into a second that somebody has read.
 * In return a client never has to read anything twice.
 */
import type { Backend } from '../backend'
import type { Database } from './database'

type Changing = 'memos' | 'tags'

/** The last second that a client may have read, by table and account. After a restart that may be any. */
const closedSeconds = new WeakMap<Database, Map<string, number>>()

function closedOf(database: Database): Map<string, number> {
  if (!closedSeconds.has(database)) closedSeconds.set(database, new Map())
  return closedSeconds.get(database)!
}

const newestChange = (database: Database, table: Changing, account: number): number =>
  database.get<{ time: number | null }>(
    `SELECT max(updated_at) AS time FROM ${table} WHERE account = ?`,
    account,
  )?.time ?? 0

/** Call it when a client reads the changes. */
export function closeChanges({ database }: Backend, table: Changing, account: number): void {
  closedOf(database).set(`${table} ${account}`, newestChange(database, table, account))
}

/** The time to write on a change. */
export function changeTime(backend: Backend, table: Changing, account: number): number {
  const { database, now } = backend
  const key = `${table} ${account}`
  if (!closedOf(database).has(key)) closeChanges(backend, table, account)
  return Math.max(now(), newestChange(database, table, account), closedOf(database).get(key)! + 1)
}
