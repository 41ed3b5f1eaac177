import type { Backend } from '../backend'

/** Small things are kept for an account without a table of their own. A name begins with its subject: "review-today". */
type DocumentName = string

export interface KeptDocument<Value> {
  value: Value
  /** Unix seconds */
  updated_at: number
}

export function readDocument<Value>(
  { database }: Backend,
  account: number,
  name: DocumentName,
): KeptDocument<Value> | null {
  const row = database.get<{ value: string; updated_at: number }>(
    'SELECT value, updated_at FROM documents WHERE account = ? AND name = ?',
    [account, name],
  )
  return row && { value: JSON.parse(row.value) as Value, updated_at: row.updated_at }
}

export function writeDocument(
  { database, now }: Backend,
  account: number,
  name: DocumentName,
  value: unknown,
): void {
  database.run('INSERT OR REPLACE INTO documents VALUES (?, ?, ?, ?)', [
    account,
    name,
    JSON.stringify(value),
    now(),
  ])
}
