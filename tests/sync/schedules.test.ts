import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { expect, test } from 'vitest'

/**
 * Always the same ones, so that a failure is the fault of the last change. Chance is for longer runs. Among the first
 * stand some that once lost a text: 344 by restoring an earlier version, 415 by emptying the recycle bin.
 */
test.each([
  ['whatever two devices do and whatever fails, nothing is lost and both end up the same', ['300', '150']],
  ['no sync changes what the user of a device alone has just written or chosen', ['150', '1200', '--alone']],
])(
  '%s',
  async (_, schedules) => {
    const run = promisify(execFile)('node', ['scripts/run.mjs', 'sync-schedules', ...schedules])
    const { stdout } = await run.catch((failed: { stdout: string }) => failed)
    expect(stdout).toContain(`${schedules[0]} schedules played`)
    expect(stdout).toContain(' 0 failed')
  },
  300_000,
)
