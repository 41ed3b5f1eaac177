import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { expect, test } from 'vitest'

/** Always the same ones, so that a failure is the fault of the last change. Chance is for longer runs. */
const [COUNT, SEED] = ['3', '5']

test('whatever happens while somebody writes, every word stands where they find it', async () => {
  const run = promisify(execFile)('node', ['scripts/run.mjs', 'days', COUNT, SEED])
  const { stdout } = await run.catch((failed: { stdout: string }) => failed)
  expect(stdout).toContain(`${COUNT} days played`)
  expect(stdout).toContain(' 0 failed')
}, 300_000)
