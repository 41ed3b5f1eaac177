import { spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '../host/testing/temporaryFolder'

const OF_EDITOR = 'snap/code/182/.local/share/kovra'
const USUAL = '.local/share/kovra'
const MEMOS = { 'config.json': '{"user":{"name":"Ana"}}' }
const MEMOS_IN_BROWSER = { 'service/service.json': '{"pageOrigins":["http://127.0.0.1:4611"]}' }
/** As a start leaves it at which nobody has signed in. */
const SAMPLES = { 'config.json': '{"lang":"en"}', 'service/service.json': '{"pageOrigins":[]}' }

function keep(home: string, folder: string, files: Record<string, string>) {
  for (const [name, text] of Object.entries({ ...files, 'boot-recovery.json': '{}', from: folder })) {
    mkdirSync(dirname(join(home, folder, name)), { recursive: true })
    writeFileSync(join(home, folder, name), text)
  }
}

/** Answers whose memos a start opens afterwards, and what it says. */
function start(ofEditor: Record<string, string>, usual?: Record<string, string>) {
  const home = temporaryFolder()
  keep(home, OF_EDITOR, ofEditor)
  if (usual) keep(home, USUAL, usual)
  symlinkSync('182', join(home, 'snap/code/current'))
  const script = "import('./scripts/strayMemos.mjs').then((all) => all.bringMemosHome())"
  const { stdout } = spawnSync(process.execPath, ['-e', script], { env: { HOME: home } })
  return { home, opens: readFileSync(join(home, USUAL, 'from'), 'utf8'), says: stdout.toString() }
}

test.each([
  ['nothing', undefined],
  ['only samples', SAMPLES],
])('memos that an editor has kept from other starts open at each, with %s elsewhere', (_, usual) => {
  const { home, opens, says } = start(MEMOS, usual)
  expect({ opens, says }).toEqual({ opens: OF_EDITOR, says: '' })
  // The starts that failed with the editor's libraries count no more.
  expect(existsSync(join(home, USUAL, 'boot-recovery.json'))).toBe(false)
})

test.each([
  ['a window', MEMOS],
  ['a browser', MEMOS_IN_BROWSER],
])('memos that the desktop’s menu opens stay there, when used in %s', (_, usual) => {
  expect(start(SAMPLES, usual)).toMatchObject({ opens: USUAL, says: '' })

  const { opens, says } = start(MEMOS, usual)
  expect(opens).toBe(USUAL)
  const [, others = ''] = /KOVRA_DATA="(.+)"/.exec(says) ?? []
  expect(readFileSync(join(others, 'from'), 'utf8')).toBe(OF_EDITOR)
})
