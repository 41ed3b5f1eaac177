import { existsSync, mkdirSync, readdirSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs'
import { createServer, type RequestListener } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { inspect } from 'node:util'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { ExportPlace } from '@common/host/exportMessages'
import { EnhancedLogger } from '../log/logging'
import { openClient } from '../testing/openClient'
import { temporaryFolder } from '../testing/temporaryFolder'

const base64 = (text: string) => Buffer.from(text).toString('base64')

async function withPickedFolder(subfolderName = 'mine') {
  const client = await openClient()
  const { desktop } = client
  const chosen = temporaryFolder()
  const { request } = desktop.window('main')
  desktop.answers.files.push([chosen])
  const { rootPath } = (await request('export:pickDirectory', { subfolderName })) as { rootPath: string }
  return { ...client, request, chosen, rootPath }
}

async function serve(answer: RequestListener): Promise<string> {
  const server = createServer(answer)
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void server.close().closeAllConnections())
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}/a?Signature=secret`
}

test('an export goes on in its folder, whether its user picks that one or the one around it', async () => {
  const { desktop, request, chosen, rootPath } = await withPickedFolder()
  for (const picked of [chosen, rootPath]) {
    desktop.answers.files.push([picked])
    expect(await request('export:pickDirectory', { subfolderName: 'mine' })).toMatchObject({ rootPath })
  }
})

test('a page writes only below the folder that the user picked', async () => {
  const { request, chosen, rootPath } = await withPickedFolder('../x')
  const elsewhere = temporaryFolder()
  expect(rootPath).toBe(join(chosen, '__x'))
  symlinkSync(elsewhere, join(rootPath, 'link'))
  symlinkSync(join(elsewhere, 'a'), join(rootPath, 'a.part'))

  for (const place of [
    { rootPath, relativePath: '../a' },
    { rootPath, relativePath: 'link/deeper/a' },
    { rootPath: elsewhere, relativePath: 'a' },
    { rootPath: chosen, relativePath: 'a' },
    { rootPath, relativePath: '' },
  ])
    expect(await request('export:writeFile', { ...place, buffer: base64('x') })).toEqual({ ok: false })
  expect(await request('export:ensureDir', { dirPath: join(elsewhere, 'a') })).toEqual({ ok: false })
  const fromDisk = { rootPath, relativePath: 'b', url: 'file:///etc/hostname' }
  expect(await request('export:writeFileFromUrl', fromDisk)).toEqual({ ok: false })
  expect(await request('export:writeFile', { rootPath, relativePath: 'a', buffer: [1] })).toEqual({
    ok: true,
  })

  expect(readdirSync(elsewhere)).toEqual([])
  expect(readdirSync(chosen)).toEqual(['__x'])
})

test('a picked file lets the page write nothing beside it', async () => {
  const { desktop, request, chosen } = await withPickedFolder()
  desktop.answers.files.push([join(chosen, 'all.zip')])
  const { place } = (await request('export:pickFile', { name: 'all.zip' })) as { place: object }
  const beside = { ...place, relativePath: 'other', buffer: base64('x') }
  expect(await request('export:writeFile', beside)).toEqual({ ok: false })
  expect(await request('export:writeFile', { ...place, buffer: base64('x') })).toEqual({ ok: true })
  expect(readdirSync(chosen)).toEqual(['all.zip', 'mine'])
})

test('whoever replaces the whole name gets a ".zip" all the same, and replaces nothing unasked', async () => {
  const { desktop, request, chosen } = await withPickedFolder()
  writeFileSync(join(chosen, 'mine.zip'), 'earlier')
  const nameOf = async (...answers: string[]) => {
    desktop.answers.files.push(...answers.map((name) => [join(chosen, name)]))
    const { place } = (await request('export:pickFile', { name: 'all.zip' })) as { place: ExportPlace }
    return place.relativePath
  }
  expect(await nameOf('backup 2026.1')).toBe('backup 2026.1.zip')
  expect(await nameOf('mine', 'other')).toBe('other.zip')
  expect(await nameOf('mine', 'mine.ZIP')).toBe('mine.ZIP')
})

test('a file has its name only with its last piece, and never with a gap', async () => {
  const { request, rootPath } = await withPickedFolder()
  const place = { rootPath, relativePath: 'a/b/page.html' }
  const write = (text: string, more: object) =>
    request('export:writeFile', { ...place, buffer: base64(text), ...more })
  await write('one', { hasMore: true })
  expect(await request('export:fileExists', place)).toBe(false)
  expect(await write('three', { offset: 6 })).toMatchObject({ ok: false })
  await write('one', { hasMore: true })
  await write('two', { offset: 3 })
  expect(readFileSync(join(rootPath, place.relativePath), 'utf8')).toBe('onetwo')
  expect(readdirSync(join(rootPath, 'a/b'))).toEqual(['page.html'])
})

test('what is half-written goes as the client ends, and with the next start after a crash', async () => {
  const { request, rootPath, program, folder } = await withPickedFolder()
  const begin = async () => {
    const piece = { rootPath, relativePath: 'all.zip', buffer: base64('x'), hasMore: true }
    expect(await request('export:writeFile', piece)).toEqual({ ok: true })
    expect(readdirSync(rootPath)).toEqual(['all.zip.part'])
  }
  await begin()
  for (const [work] of program.onExit.mock.calls) work()
  expect(readdirSync(rootPath)).toEqual([])
  await begin()
  await openClient({ folder })
  await expect.poll(() => readdirSync(rootPath)).toEqual([])
})

test.each<[string, RequestListener]>([
  ['is refused', (_, response) => response.writeHead(404).end('no')],
  ['is empty', (_, response) => response.end()],
  ['stands still', (_, response) => response.write('half')],
  ['breaks off', (_, out) => out.writeHead(200, { 'content-length': 9 }).write('half', () => out.destroy())],
])('a download that %s fails, leaves nothing, and its address is not logged', async (_, answer) => {
  const { request, rootPath } = await withPickedFolder()
  const logged = vi.spyOn(EnhancedLogger.prototype as unknown as { write(): void }, 'write')
  const wish = { rootPath, relativePath: 'a.png', url: await serve(answer), timeout: 300 }
  expect(await request('export:writeFileFromUrl', wish)).toEqual({ ok: false, error: expect.any(String) })
  expect(readdirSync(rootPath)).toEqual([])
  expect(inspect(logged.mock.calls, { depth: 9 })).not.toContain('secret')
})

test('a download goes to the disk as it arrives, and a cancel takes it away', async () => {
  const { request, rootPath } = await withPickedFolder()
  const url = await serve((_, response) => response.write('half'))
  const running = request('export:writeFileFromUrl', { rootPath, relativePath: 'a.mp4', url })
  const part = join(rootPath, 'a.mp4.part')
  await expect.poll(() => existsSync(part) && readFileSync(part, 'utf8'), { timeout: 10_000 }).toBe('half')
  await request('export:cancel', { rootPath })
  expect(await running).toMatchObject({ ok: false })
  expect(readdirSync(rootPath)).toEqual([])
})

test('the kept pictures are measured, and trimmed from a size on', async () => {
  const { app, desktop } = await openClient()
  const main = desktop.window('main')
  const folder = join(app.cache.cachePath, 'inner')
  mkdirSync(folder)
  writeFileSync(join(folder, 'large'), Buffer.alloc(1024 * 1024))
  writeFileSync(join(folder, 'small'), Buffer.alloc(512 * 1024))
  main.command('getTempSize')
  await expect.poll(() => main.sent).toContainEqual({ channel: 'callbackTempSize', message: '1.50' })
  main.command('delAllOrBigtemp', '1')
  await expect.poll(() => readdirSync(folder)).toEqual(['small'])
})
