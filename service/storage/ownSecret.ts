import { randomBytes } from 'node:crypto'
import type { Database } from './database'

/** The secret of this data folder, made when the folder is new. */
export function ownSecret(database: Database): string {
  database.run(
    "INSERT OR IGNORE INTO service_values VALUES ('secret', ?)",
    randomBytes(32).toString('base64url'),
  )
  return database.get<{ value: string }>("SELECT value FROM service_values WHERE name = 'secret'")!.value
}
