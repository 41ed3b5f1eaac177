import { existsSync, mkdirSync, readFileSync, readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { openMemoryDesktop } from '../platform/memory'
import { testConfiguration } from '../testing/openClient'
import { temporaryFolder } from '../testing/temporaryFolder'
import { backupAndWipe } from './backup'
import { BootRecovery } from './bootState'
import { startRecovery } from './recoveryMode'

/** A folder of a client, and a way to start that client again and again. */
function client() {
  const folder = temporaryFolder()
  const logBootError = vi.fn()
  const start = (): { boot: BootRecovery; kind: string } => {
    const boot = new BootRecovery(folder, logBootError)
    return { boot, kind: boot.beginStart() }
  }
  return { folder, start, logBootError }
}

test('the fourth start after three that failed opens the recovery, and so does each later one', () => {
  const { start } = client()
  expect([1, 2, 3, 4, 5].map(() => start().kind)).toEqual([
    'normal',
    'normal',
    'normal',
    'recovery',
    'recovery',
  ])
})

test('a start that is acknowledged ends the count; "try again" gives one start that is not counted', () => {
  const { start } = client()
  start()
  start()
  start().boot.acknowledgeBoot()
  expect([start().kind, start().kind, start().kind]).toEqual(['normal', 'normal', 'normal'])
  const { boot, kind } = start()
  expect(kind).toBe('recovery')
  boot.setRetryOnce()
  expect([start().kind, start().kind]).toEqual(['normal', 'recovery'])
})

test.each(['not json', '[]', 'null'])(
  'a state file that holds %j is moved aside, and the client starts',
  (text) => {
    const { folder, start } = client()
    writeFileSync(join(folder, 'boot-recovery.json'), text)
    expect(start().kind).toBe('normal')
    expect(readFileSync(join(folder, 'boot-recovery.json.bad'), 'utf8')).toBe(text)
  },
)

test('a state that cannot be saved never keeps the client from starting', () => {
  const { folder, start, logBootError } = client()
  mkdirSync(join(folder, 'boot-recovery.json.tmp'))
  expect([1, 2, 3, 4, 5].map(() => start().kind)).not.toContain('recovery')
  expect(logBootError).toHaveBeenCalled()
})

test('data is cleared only after all of it was copied', async () => {
  const { folder, start, logBootError } = client()
  const { boot } = start()
  mkdirSync(join(folder, 'pages', 'databases'), { recursive: true })
  writeFileSync(join(folder, 'pages', 'databases', 'memos'), 'ten years of thoughts')
  mkdirSync(join(folder, 'service'))
  mkdirSync(join(folder, 'temp'))

  const result = await backupAndWipe({ configuration: testConfiguration(folder), boot, logBootError })
  if (!result.ok) throw new Error(result.error)
  const backup = result.backupDir!
  expect(readFileSync(join(backup, 'pages', 'databases', 'memos'), 'utf8')).toBe('ten years of thoughts')
  expect(JSON.parse(readFileSync(join(backup, 'meta.json'), 'utf8'))).toMatchObject({
    appVersion: '1.2.3',
    ok: ['pages', 'config.json:absent', 'notes'],
    errors: [],
  })
  expect(readdirSync(folder).sort()).toEqual(['boot-recovery.json', 'recovery-backups', 'service'])
  expect(boot.readBootState()).toMatchObject({ pending: false, failCount: 0 })
})

test('a copy that fails leaves everything in place and says so', async () => {
  const { folder, start, logBootError } = client()
  const { boot } = start()
  mkdirSync(join(folder, 'pages'))
  writeFileSync(join(folder, 'recovery-backups'), 'a file where the folder should be')
  const result = await backupAndWipe({ configuration: testConfiguration(folder), boot, logBootError })
  expect(result).toMatchObject({ ok: false, isDataIntact: true })
  expect(existsSync(join(folder, 'pages'))).toBe(true)
})

test('a recovery that cannot open offers a normal start, and deletes nothing', async () => {
  const { folder, start, logBootError } = client()
  for (let failure = 0; failure < 3; failure++) start()
  const { boot, kind } = start()
  expect(kind).toBe('recovery')
  const desktop = openMemoryDesktop()
  const program = { exit: vi.fn(), relaunch: vi.fn(), onExit: vi.fn() }
  startRecovery({ desktop, configuration: testConfiguration(folder), boot, program, logBootError })
  desktop.window('recovery').failLoading('the file is gone')
  await vi.waitFor(() => expect(program.relaunch).toHaveBeenCalled())
  expect(desktop.messages[0]?.buttons).toHaveLength(1)
  expect(start().kind).toBe('normal')
})
