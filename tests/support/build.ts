import { execFile } from 'node:child_process'
import { join } from 'node:path'
import { promisify } from 'node:util'

export const projectFolder = join(import.meta.dirname, '..', '..')

/** Brings programs up to date, so that a single test file can run after any change. */
export async function build(...programs: string[]): Promise<void> {
  await promisify(execFile)(process.execPath, [join(projectFolder, 'scripts/build.mjs'), ...programs])
}
