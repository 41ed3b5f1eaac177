import { statSync, writeFileSync } from 'node:fs'
import sqlite, { type BindValues, type Statement } from 'node-sqlite3-wasm'
import { isRecord } from '@common/checks'
import { withoutNul } from '@common/controlCharacters'
import { upgradeSchema, type SchemaSteps } from './upgrade'

const whole = (value: unknown) => (typeof value === 'string' ? withoutNul(value) : value)

/** The database would cut a text off at its first NUL. */
function bindable(values?: BindValues): BindValues | undefined {
  if (Array.isArray(values)) return values.map(whole) as BindValues
  if (!isRecord(values) || values instanceof Uint8Array) return whole(values) as BindValues
  return Object.fromEntries(Object.entries(values).map(([name, value]) => [name, whole(value)])) as BindValues
}

/** One open database. Statements are prepared once and kept, since the same few run all the time. */
export class Database {
  readonly #connection: InstanceType<typeof sqlite.Database>
  readonly #statements = new Map<string, Statement>()

  /** Without a file the data lives in memory and ends with the process. */
  constructor(
    private readonly file: string | null,
    steps: readonly SchemaSteps[],
  ) {
    this.#connection = new sqlite.Database(file ?? ':memory:')
    // One process owns the file. That also lets the log work without shared memory, which this build lacks.
    this.#connection.exec('PRAGMA locking_mode = EXCLUSIVE')
    this.#connection.exec('PRAGMA journal_mode = WAL')
    // What was answered must survive a power cut too.
    this.#connection.exec('PRAGMA synchronous = FULL')
    // What is deleted must not stay readable in the file.
    this.#connection.exec('PRAGMA secure_delete = ON')
    // What belongs to an account goes with it by cascade.
    this.#connection.exec('PRAGMA foreign_keys = ON')
    try {
      upgradeSchema(this, steps)
    } catch (error) {
      this.close()
      throw error
    }
  }

  all<Row>(sql: string, values?: BindValues): Row[] {
    return this.#statement(sql).all(bindable(values)) as Row[]
  }

  get<Row>(sql: string, values?: BindValues): Row | null {
    // Not the statement's own `get`: that leaves it in the middle of its rows, which holds up the log and upgrades.
    return this.all<Row>(sql, values)[0] ?? null
  }

  run(sql: string, values?: BindValues): { changes: number; id: number } {
    const { changes, lastInsertRowid } = this.#statement(sql).run(bindable(values))
    return { changes, id: Number(lastInsertRowid) }
  }

  /** Runs several statements that take no values. */
  execute(sql: string): void {
    this.#connection.exec(sql)
  }

  /** Offers a function to SQL. */
  define(name: string, run: (value: string) => string): void {
    this.#connection.function(name, (value) => run(String(value)), { deterministic: false })
  }

  /** Does all of the step's writes or none. A step inside a step belongs to the outer one. */
  write<Result>(step: () => Result): Result {
    if (this.#connection.inTransaction) return step()
    this.#connection.exec('BEGIN IMMEDIATE')
    try {
      const result = step()
      this.#connection.exec('COMMIT')
      return result
    } catch (error) {
      if (this.#connection.inTransaction) this.#connection.exec('ROLLBACK')
      throw error
    }
  }

  close(): void {
    for (const statement of this.#statements.values()) statement.finalize()
    this.#statements.clear()
    this.#connection.close()
    // A backup takes this empty log along. Where one is copied over the folder after a crash, it replaces the log that is
    // there, whose newer changes would damage the older data. A start as root leaves none: the user could not write it.
    if (this.file && statSync(this.file, { throwIfNoEntry: false })?.uid === (process.getuid?.() ?? 0))
      writeFileSync(`${this.file}-wal`, '', { flag: 'a', mode: 0o600 })
  }

  #statement(sql: string): Statement {
    const known = this.#statements.get(sql)
    if (known) return known
    const statement = this.#connection.prepare(sql)
    this.#statements.set(sql, statement)
    return statement
  }
}
