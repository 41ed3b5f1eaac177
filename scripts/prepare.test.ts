import { execFileSync } from 'node:child_process'
import { cpSync, existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '../host/testing/temporaryFolder'

/** A clone that wants version 2 of its one package, with an npm that only notes down what it is asked. */
function cloneWith(version: string) {
  const folder = temporaryFolder()
  const write = (name: string, text: string) => writeFileSync(join(folder, name), text, { mode: 0o700 })
  const record = (diff: string) => JSON.stringify({ packages: { 'node_modules/diff': { version: diff } } })
  for (const name of ['scripts', 'bin', 'node_modules/diff'])
    mkdirSync(join(folder, name), { recursive: true })
  for (const name of ['scripts/prepare.mjs', 'scripts/nodeVersion.cjs']) cpSync(name, join(folder, name))
  write('package-lock.json', record('2'))
  write('node_modules/.package-lock.json', record(version))
  write('node_modules/diff/package.json', '{}')
  write('bin/npm', '#!/bin/sh\necho "$1" > asked\n')
  return {
    write,
    remove: (name: string) => rmSync(join(folder, name), { recursive: true }),
    prepare() {
      const script = `import('${folder}/scripts/prepare.mjs').then((m) => m.installNodePackages())`
      execFileSync(process.execPath, ['-e', script], { env: { PATH: `${folder}/bin:${process.env.PATH}` } })
      const asked = join(folder, 'asked')
      return existsSync(asked) ? readFileSync(asked, 'utf8').trim() : null
    },
  }
}

test('packages are installed where others are wanted, and anew where a power cut or a stopped npm has left gaps', () => {
  expect(cloneWith('2').prepare()).toBeNull()
  expect(cloneWith('1').prepare()).toBe('install')
  // "npm ci" begins by deleting all the others, and without a network nothing would open any more.
  const withoutOne = cloneWith('2')
  withoutOne.remove('node_modules/diff')
  expect(withoutOne.prepare()).toBe('install')
  for (const name of ['node_modules/.package-lock.json', 'node_modules/diff/package.json']) {
    const [emptied, without] = [cloneWith('2'), cloneWith('2')]
    emptied.write(name, '')
    without.remove(name)
    expect([emptied.prepare(), without.prepare()], name).toEqual(['ci', 'ci'])
  }
})
