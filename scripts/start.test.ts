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

test('the desktop’s menu starts kovra also after Node.js was updated by nvm, which moves it', () => {
  const home = temporaryFolder()
  mkdirSync(join(home, 'v22'))
  const node = '#!/bin/sh\n[ "$1" = -p ] && echo "$0" || echo "$@"'
  writeFileSync(join(home, 'v22/node'), node, { mode: 0o755 })
  // Its lines are in the file of a user's terminals, where other programs greet. Many have it loaded when it is needed.
  writeFileSync(join(home, '.bashrc'), 'echo Hello; node() { "$HOME/v22/node" "$@"; }')
  const environment = { HOME: home, SHELL: '/bin/bash', PATH: '/bin' }
  const command = ['scripts/open.sh', join(home, 'v20/node'), 'kovra://memo/1']
  const { stdout } = spawnSync('/bin/sh', command, { env: environment })
  expect(stdout.toString()).toBe('scripts/start.mjs kovra://memo/1\n')
})
