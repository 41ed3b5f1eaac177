/** A client that dies again and again before its window has stood for a while. */
import { mkdir, mkdtemp, readFile, readdir, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { projectFolder } from '../support/build'
import { startDesktop, type TestDesktop } from '../support/desktop'
import { run, until } from '../support/processes'

const folder = await mkdtemp(join(tmpdir(), 'kovra-data-'))
let desktop: TestDesktop | undefined

afterAll(async () => {
  await desktop?.stop()
  await rm(folder, { recursive: true, force: true })
})

// With it, the client leaves starting anew to whoever started it: here, to the test.
const environment = { KOVRA_DATA: folder, KOVRA_LAUNCHER: String(process.pid) }
const failCount = async () => {
  const state = await readFile(join(folder, 'boot-recovery.json'), 'utf8').catch(() => '{}')
  return (JSON.parse(state) as { lastBootAt?: string; failCount?: number }).failCount
}

test('after three failed starts the fourth offers a way out, and clears nothing without a copy', async () => {
  for (const count of [0, 1, 2]) {
    const client = run(process.execPath, [join(projectFolder, 'dist/host/main.mjs')], {
      env: { PATH: process.env.PATH, HOME: folder, ...environment },
    })
    await until('the start to be counted', async () => (await failCount()) === count)
    await client.stop('SIGKILL')
  }
  await mkdir(join(folder, 'pages'), { recursive: true })
  await writeFile(join(folder, 'pages', 'memos'), 'ten years of thoughts')

  desktop = await startDesktop({ environment })
  await until('the recovery window', async () => (await desktop!.window('recovery')).state.isVisible)
  expect((await desktop.ask('windows', null)).map(({ role }) => role)).toEqual(['recovery'])
  const page = await desktop.page(/recovery/)
  await page.click('#backup')
  expect(await desktop.client.ended).toBe(75)

  const [backup] = await readdir(join(folder, 'recovery-backups'))
  const copy = join(folder, 'recovery-backups', backup!, 'pages', 'memos')
  expect(await readFile(copy, 'utf8')).toBe('ten years of thoughts')
  expect(await readdir(folder)).not.toContain('pages')
  expect(await failCount()).toBe(0)
})
