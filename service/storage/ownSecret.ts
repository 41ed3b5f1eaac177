import type { Database } from './database'

/** The secret of this data folder, made when the folder is new. */
export function ownSecret(database: Database, randomBytes: (size: number) => Uint8Array): string {
  database.run(
    "INSERT OR IGNORE INTO service_values VALUES ('secret', ?)",
    Buffer.from(randomBytes(32)).toString('base64url'),
  )
  return database.get<{ value: string }>("SELECT value FROM service_values WHERE name = 'secret'")!.value
}
