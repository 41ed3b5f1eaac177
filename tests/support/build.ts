import { execFile } from 'node:child_process'
import { join } from 'node:path'
import { promisify } from 'node:util'

export const projectFolder = join(import.meta.dirname, '..', '..')

/** Runs before the first journey: brings the programs up to date, so that a single file can run after any change. */
export async function setup(): Promise<void> {
  await promisify(execFile)(process.execPath, [join(projectFolder, 'scripts/build.mjs')])
}
