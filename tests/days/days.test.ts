import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { expect, test } from 'vitest'

/** Always the same ones, so that a failure is the fault of the last change. Chance is for longer runs. */
const SEEDS = ['5', '7']

test.each(SEEDS)(
  'on day %s every word stands where its user finds it, whatever happens',
  async (seed) => {
    const run = promisify(execFile)('node', ['scripts/run.mjs', 'days', '1', seed])
    const { stdout } = await run.catch((failed: { stdout: string }) => failed)
    expect(stdout).toContain('1 days played')
    expect(stdout).toContain(' 0 failed')
  },
  300_000,
)
