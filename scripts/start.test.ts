import { spawnSync } from 'node:child_process'
import { cpSync, mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '../host/testing/temporaryFolder'

test('after a power cut that left packages and programs empty, a start installs all of them anew', () => {
  const clone = temporaryFolder()
  for (const folder of ['scripts', 'common']) cpSync(folder, join(clone, folder), { recursive: true })
  for (const file of ['node_modules/.package-lock.json', 'dist/host/instance.mjs']) {
    mkdirSync(dirname(join(clone, file)), { recursive: true })
    writeFileSync(join(clone, file), '')
  }
  writeFileSync(join(clone, 'npm'), '#!/bin/sh\necho "npm $1"\nexit 1', { mode: 0o755 })
  const environment = { PATH: clone, DISPLAY: ':0' }
  const { stdout } = spawnSync(process.execPath, ['scripts/start.mjs'], { cwd: clone, env: environment })
  // "npm install" would take the empty files for packages that are there.
  expect(stdout.toString()).toContain('npm ci')
})
