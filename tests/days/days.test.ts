/*
 * Plays whole days of a user and expects no word to go astray. Seeded days run through the
 * command-line script in a process of their own, which is judged by its printed totals. Days
 * written out by hand go straight to a World, whose answer tells the faults and which steps could
 * be done.
 */
import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { expect, onTestFinished, test } from 'vitest'
import { startChromium } from './chromiumEngine'
import type { Step } from './day'
import { startNative } from './nativeEngine'
import { World } from './play'

/** Always the same ones, so that a failure is the fault of the last change. Chance is for longer runs. */
const SEEDS = ['5', '7']

test.each(SEEDS)(
  'on day %s every word stands where its user finds it, whatever happens',
  async (seed) => {
    const run = promisify(execFile)('node', ['scripts/run.mjs', 'days', '1', seed])
    // A non-zero exit code rejects, but the error still carries what was printed, so a failed day
    // shows up in the expectations below.
    const { stdout } = await run.catch((failed: { stdout: string }) => failed)
    expect(stdout).toContain('1 days played')
    // The leading space matters: without it, "10 failed" would pass as well.
    expect(stdout).toContain(' 0 failed')
  },
  300_000,
)

test("in the client's own window, too, whatever its user does with the keys and the mouse", async () => {
  const world = await World.start(startNative)
  onTestFinished(() => world.close())
  let words = 0
  const type = (): Step => ({ do: 'type', word: words++, pause: 0 })
  const act = (
    name: 'read-on' | 'write' | 'drag-word' | 'move-window' | 'press-with-alt' | 'send',
  ): Step => ({
    do: name,
    pause: 0,
  })
  const steps = [
    ...[act('read-on'), act('write'), type(), type(), act('drag-word'), type()],
    ...[act('move-window'), type(), act('press-with-alt'), type(), act('send')],
  ]
  const { faults, done } = await world.play({ seed: 0, keyboard: 'ru,us', steps })
  expect(faults).toEqual([])
  // The length shows only that the day came to its last step, since a step that could not be done
  // has its entry too, as false.
  expect(done).toHaveLength(steps.length)
}, 300_000)

test.each([
  ['tabs', startChromium],
  ["the client's windows", startNative],
])(
  'a memo is written in two of %s, and keeps the pictures of both',
  async (_, startEngine) => {
    const world = await World.start(startEngine)
    onTestFinished(() => world.close())
    let words = 0
    const put = (name: 'type' | 'add-picture'): Step => ({ do: name, word: words++, pause: 0 })
    const goOn: Step = { do: 'go-on-beside', pause: 0 }
    const writing = [
      put('type'),
      put('add-picture'),
      goOn,
      put('type'),
      put('add-picture'),
      goOn,
      put('type'),
    ]
    const steps: Step[] = [{ do: 'edit', card: 1, pause: 0 }, ...writing, { do: 'send', pause: 0 }]
    const { faults, done } = await world.play({ seed: 0, keyboard: 'us', steps })
    // Here each step must really have been done, or a skipped picture would go unnoticed.
    // Comparing both at once prints the faults beside the steps.
    expect([faults, done]).toEqual([[], steps.map(() => true)])
  },
  300_000,
)
