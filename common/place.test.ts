import { spawnSync } from 'node:child_process'
import { existsSync, mkdtempSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { expect, onTestFinished, test } from 'vitest'
import { takePlace } from './place.mjs'

test('one holds the place until it ends, however it ends, and nobody else can enter it', async () => {
  const home = mkdtempSync(join(tmpdir(), 'kovra-place-'))
  onTestFinished(() => rmSync(home, { recursive: true }))
  const folder = join(home, 'place')
  const module = JSON.stringify(pathToFileURL(join(import.meta.dirname, 'place.mjs')).href)
  const killed = `import(${module}).then((all) => all.takePlace(${JSON.stringify(folder)})).then(() => process.kill(process.pid, 'SIGKILL'))`
  expect(spawnSync(process.execPath, ['-e', killed]).signal).toBe('SIGKILL')
  expect(existsSync(join(folder, 'socket'))).toBe(true)

  const held = (await Promise.all([1, 2, 3, 4].map(() => takePlace(folder)))).filter((place) =>
    place?.isHeld(),
  )
  expect([held.length, statSync(folder).mode & 0o777]).toEqual([1, 0o700])
  held[0]!.release()
  const next = await takePlace(folder)
  expect(next?.isHeld()).toBe(true)
  next!.release()
})
