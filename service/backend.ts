import type { Clock } from './clock'
import type { JobRunner } from './jobs/runner'
import type { Outbox } from './outbox'
import type { Database } from './storage/database'

/** What every endpoint works with. */
export interface Backend {
  database: Database
  clock: Clock
  /** Unix seconds. */
  now(): number
  randomBytes(size: number): Uint8Array
  outbox: Outbox
  jobs: JobRunner
  /** The digests of tokens that have ended since the service started. */
  endedTokens: ReadonlySet<string>
  /** The other companies that a test plays. Outside tests there are none. */
  playedParties: Set<string>
  /** Where clients reach this service: "http://127.0.0.1:4610". */
  address: string
  /** Known to this service alone; it signs policies, for instance. */
  ownSecret: string
  /** Signs the addresses of files, and is another one after each start. */
  addressSecret: string
}
