import type { Backend } from '../backend'

/** Named by its subject: "captcha", "mail-code". */
type TicketKind = string

/** Keeps a value for a while. A second one under the same key replaces the first. One about an account goes with it. */
export function putTicket(
  { database, now }: Backend,
  kind: TicketKind,
  key: string,
  value: unknown,
  seconds: number,
  account: number | null = null,
): void {
  database.run('DELETE FROM tickets WHERE expires_at <= ?', now())
  database.run('INSERT OR REPLACE INTO tickets VALUES (?, ?, ?, ?, ?)', [
    kind,
    key,
    JSON.stringify(value),
    now() + seconds,
    account,
  ])
}

export function readTicket<Value>({ database, now }: Backend, kind: TicketKind, key: string): Value | null {
  const row = database.get<{ value: string }>(
    'SELECT value FROM tickets WHERE kind = ? AND key = ? AND expires_at > ?',
    [kind, key, now()],
  )
  return row && (JSON.parse(row.value) as Value)
}

/** Reads a value that counts once, and forgets it. */
export function takeTicket<Value>(backend: Backend, kind: TicketKind, key: string): Value | null {
  const value = readTicket<Value>(backend, kind, key)
  dropTicket(backend, kind, key)
  return value
}

export function dropTicket({ database }: Backend, kind: TicketKind, key: string): void {
  database.run('DELETE FROM tickets WHERE kind = ? AND key = ?', [kind, key])
}
