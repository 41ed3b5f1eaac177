/*
 * Runs real starts against real socket files in temporary folders. It checks that one of several
 * simultaneous starts wins, that the winner hears the links of the rest, and that a released place
 * can be taken again.
 */
import { mkdirSync, renameSync, statSync } from 'node:fs'
import { createServer } from 'node:net'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { temporaryFolder } from '../testing/temporaryFolder'
import { bringForward, takeInstance } from './singleInstance'

const LINK = 'kovra://memo/1'

async function start(folder: string, links: string[] = []) {
  // Null means that another start won; then there is nothing to release after the test.
  const instance = await takeInstance(folder, links)
  if (instance) onTestFinished(() => instance.release())
  return instance
}

/** What a client leaves that was ended hard. */
async function leaveSocket(folder: string) {
  // This mode is looser than the 0o700 expected at the end, so taking the place has to tighten a
  // folder that already exists.
  mkdirSync(join(folder, 'instance'), { mode: 0o755 })
  const address = join(temporaryFolder(), 'socket')
  const server = createServer()
  await new Promise<void>((resolve) => server.listen(address, resolve))
  // Closing would remove it.
  renameSync(address, join(folder, 'instance', 'socket'))
  await new Promise((resolve) => server.close(resolve))
}

test.each([
  ['an empty folder', () => undefined],
  ['what a dead client left', leaveSocket],
])('of many starts at once in %s one runs, and hears the links of the others', async (_, prepare) => {
  // Longer than a socket's address may be.
  const folder = join(temporaryFolder(), 'data '.repeat(30))
  mkdirSync(folder)
  await prepare(folder)
  const running = (await Promise.all([1, 2, 3, 4].map(() => start(folder, [LINK, 'file:///x'])))).filter(
    Boolean,
  )
  const heard = vi.fn()
  running[0]!.onSecondStart(heard)
  expect(await bringForward([LINK], folder)).toBe(true)
  await expect.poll(() => heard.mock.calls).toEqual([[[LINK]], [[LINK]], [[LINK]], [[LINK]]])
  expect([running.length, statSync(join(folder, 'instance')).mode & 0o777]).toEqual([1, 0o700])
})

test('a client that restarts leaves its place to the next', async () => {
  const folder = temporaryFolder()
  ;(await start(folder))!.release()
  expect(await bringForward([], folder)).toBe(false)
  expect(await start(folder)).not.toBeNull()
})
