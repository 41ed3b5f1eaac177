import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { expect, test } from 'vitest'

/**
 * Always the same ones, so that a failure is the fault of the last change. Chance is for longer runs. Among these
 * stand some that once lost a text: 344 by restoring an earlier version, 415 by emptying the recycle bin.
 */
const [COUNT, SEED] = ['300', '150']

test('whatever two devices do and whatever fails, nothing is lost and both end up the same', async () => {
  const run = promisify(execFile)('node', ['scripts/run.mjs', 'sync-schedules', COUNT, SEED])
  const { stdout } = await run.catch((failed: { stdout: string }) => failed)
  expect(stdout).toContain(`${COUNT} schedules played`)
  expect(stdout).toContain(' 0 failed')
}, 300_000)
