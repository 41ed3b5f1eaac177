import type { Database } from './database'
import { FIRST_STEPS } from './firstSteps'

/**
 * The history of one subject's tables, oldest step first: SQL by a name such as "report/reports". A step that has
 * shipped is never changed or renamed. It may build on the first steps and on those above it in its file.
 */
export type SchemaSteps = Record<string, SchemaStep>
/** A function is for what SQL alone can't do. */
type SchemaStep = string | ((database: Database) => void)

/** Older versions kept the number of steps that had run. This one more says: the steps are kept by name. */
const NAMED_STEPS = Object.keys(FIRST_STEPS).length + 1

export class DataFromNewerVersion extends Error {
  override message = 'This data was written by a newer version of the service. Update the program to open it.'
}

/** Runs the steps that this data has not seen yet, all or none. */
export function upgradeSchema(database: Database, subjects: readonly SchemaSteps[]): void {
  const steps = new Map<string, SchemaStep>()
  for (const [name, step] of [FIRST_STEPS, ...subjects].flatMap((subject) => Object.entries(subject))) {
    if (steps.has(name)) throw new Error(`Two schema steps are named "${name}"`)
    steps.set(name, step)
  }

  const { user_version: version } = database.get<{ user_version: number }>('PRAGMA user_version')!
  const done = new Set(
    version === NAMED_STEPS
      ? database.all<{ name: string }>('SELECT name FROM schema_steps').map(({ name }) => name)
      : Object.keys(FIRST_STEPS).slice(0, version),
  )
  if (version > NAMED_STEPS || [...done].some((name) => !steps.has(name))) throw new DataFromNewerVersion()
  if (version === NAMED_STEPS && done.size === steps.size) return

  database.write(() => {
    database.execute('CREATE TABLE IF NOT EXISTS schema_steps (name TEXT PRIMARY KEY) WITHOUT ROWID')
    for (const [name, step] of steps) {
      database.run('INSERT OR IGNORE INTO schema_steps VALUES (?)', name)
      if (done.has(name)) continue
      if (typeof step === 'string') database.execute(step)
      else step(database)
    }
    database.execute(`PRAGMA user_version = ${NAMED_STEPS}`)
  })
}
