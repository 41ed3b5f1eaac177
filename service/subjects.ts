/** Finds what the subjects bring, by the names of their files and exports. Only the start imports this. */
import type { Controls } from './control/controls'
import type { Endpoints } from './http/routes'
import type { DueWork } from './jobs/due'
import type { JobKind } from './jobs/jobs'
import type { Party } from './simulation/outside'
import type { SchemaSteps } from './storage/upgrade'

/** The exports whose names have this ending, in the order of their files' paths. */
function exported<Part>(ending: string, files: Record<string, object>): Part[] {
  return Object.keys(files)
    .sort()
    .flatMap((path) => {
      const parts = Object.entries(files[path]!).filter(([name]) => name.endsWith(ending))
      if (parts.length === 0) throw new Error(`${path} exports nothing whose name ends in "${ending}"`)
      return parts.map(([, part]) => part as Part)
    })
}

export const endpoints = exported<Endpoints>(
  'Endpoints',
  import.meta.glob<object>(['./**/endpoints.ts', './**/*.endpoints.ts'], { eager: true }),
)

export const schemaSteps = exported<SchemaSteps>(
  'Schema',
  import.meta.glob<object>(['./**/schema.ts', './**/*.schema.ts'], { eager: true }),
)

export const controls = exported<Controls>(
  'Controls',
  import.meta.glob<object>(['./**/control.ts', './**/*.control.ts'], { eager: true }),
)

export const jobKinds = exported<JobKind>('Job', import.meta.glob<object>('./**/*.job.ts', { eager: true }))

export const dueWork = exported<DueWork>('Due', import.meta.glob<object>('./**/*.due.ts', { eager: true }))

export const parties = exported<Party>('Party', import.meta.glob<object>('./**/*.party.ts', { eager: true }))
