import type { Backend } from '../backend'

/**
 * The time to write on a change. Clients pull what changed after the newest time they know, so it must never lie
 * before one that is stored already, even when this machine's clock was set back.
 */
export function changeTime({ database, now }: Backend, table: 'memos' | 'tags', account: number): number {
  const newest = database.get<{ time: number | null }>(
    `SELECT max(updated_at) AS time FROM ${table} WHERE account = ?`,
    account,
  )
  return Math.max(now(), newest?.time ?? 0)
}
