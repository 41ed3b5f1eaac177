/** The updaters of a whole host, with real files and a real server. */
import { createHash } from 'node:crypto'
import {
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { basename, join } from 'node:path'
import { strToU8, zipSync } from 'fflate'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { localConfiguration } from '@common/pages/configuration'
import type { SystemName } from '../platform/desktop'
import { openClient } from '../testing/openClient'
import { temporaryFolder } from '../testing/temporaryFolder'

beforeEach(() => void vi.spyOn(console, 'log').mockReturnValue())

/**
 * Together they show the three cases of laying files over others: `main.js` is replaced, `kept.js`
 * stays and `extra.txt` is added.
 */
const OLD = { 'app/main.js': 'old', 'app/kept.js': 'kept' }
const NEW = { 'app/main.js': 'new code', 'extra.txt': 'extra' }

/**
 * Level 0 stores the texts unpacked, so that `withChanged` can find them among the bytes.
 */
const archiveOf = (files: Record<string, string>) =>
  Buffer.from(
    zipSync(Object.fromEntries(Object.entries(files).map(([name, text]) => [name, strToU8(text)])), {
      level: 0,
    }),
  )

/**
 * Latin-1 turns each byte into one character and back, so the other bytes survive. Only the first
 * match changes, and `to` must be as long as `from`, or the offsets in the archive would shift.
 */
const withChanged = (archive: Buffer, from: string, to: string) =>
  Buffer.from(archive.toString('latin1').replace(from, to), 'latin1')

/**
 * Keys are paths inside the folder. A missing folder gives {} just as an empty one does, which is
 * how the tests see that downloads were discarded.
 */
const filesIn = (folder: string) =>
  Object.fromEntries(
    (existsSync(folder) ? readdirSync(folder, { recursive: true, withFileTypes: true }) : [])
      .filter((entry) => entry.isFile())
      .map((entry) => join(entry.parentPath, entry.name))
      .map((path) => [path.slice(folder.length + 1), readFileSync(path, 'utf8')]),
  )

/** A text is where the server sends the client on to. */
async function openInstalled(system: SystemName, served: Record<string, Buffer | string>) {
  const asked: string[] = []
  const server = createServer(({ url = '' }, response) => {
    // The host also asks whether the service is there at all.
    if (url !== '/') asked.push(url)
    // The archive is asked for with "?version=" and the time, so the query is cut off before the
    // lookup: "/app-mac-arm64.zip?version=5" finds "app-mac-arm64.zip".
    const body = served[url.slice(1).split('?')[0]!]
    if (typeof body === 'string') response.writeHead(302, { location: body }).end()
    else response.writeHead(body ? 200 : 404, { 'content-length': body?.length ?? 0 }).end(body)
  })
  // Port 0 lets the system pick a free one, which can be read only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void server.close())
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const resources = temporaryFolder()
  mkdirSync(join(resources, 'app'))
  for (const [name, text] of Object.entries(OLD)) writeFileSync(join(resources, name), text)
  // The page's configuration gets the server's address: plain HTTP passes `isSafeSource` only for
  // the service's own origin on 127.0.0.1.
  const client = await openClient({
    system,
    resourcesFolder: system === 'linux' ? undefined : resources,
    configuration: { page: localConfiguration(url) },
  })
  const main = client.desktop.window('main')
  /** Answers what the page has heard once the host is done. */
  async function tell(channel: string, payload?: object) {
    // The request is awaited before the messages are read. The exact lists expected below hold
    // only what came since the previous reading, so a test that wants an earlier message must keep
    // it.
    await main.request(channel, payload)
    return client
      .told()
      .filter((message) => /download|update/i.test((message as { type?: string })?.type ?? ''))
  }
  // Version 1.3.0 is newer than the client under test. `more` comes last and can override any
  // field, such as the version or `upDateUrl`.
  const offer = (isFullUpdate: boolean, more = {}) =>
    tell('appUpdate', {
      version: '1.3.0',
      url,
      isFullUpdate,
      updateType: `OPEN_${isFullUpdate ? 'ALL' : 'PART'}_UPDATE`,
      ...more,
    })
  const downloads = () => filesIn(join(client.folder, 'updates'))
  return { ...client, url, resources, asked, tell, offer, downloads }
}

const FAILED = { type: 'updateError', data: undefined }
const DOWNLOADED = { type: 'downloaded', data: true }

/**
 * The feed names the checksum of "installer" whatever `content` is, so any other content is a
 * mismatch.
 */
function installerFor(system: string, content = 'installer') {
  const sha512 = createHash('sha512').update('installer').digest('base64')
  const feed = Buffer.from(JSON.stringify({ version: '1.3.0', file: 'setup.exe', sha512 }))
  return { [`latest-${system}.json`]: feed, 'setup.exe': Buffer.from(content) }
}

test('an installer is downloaded once, and the client ends for it', async () => {
  const { offer, tell, asked, desktop, program, app } = await openInstalled(
    'windows',
    installerFor('windows'),
  )
  // The second offer meets a busy updater and returns early. Which of the two calls reads the
  // messages is open, hence the flattened list and the loose comparison.
  const heard = (await Promise.all([offer(true), offer(true)])).flat()
  expect(heard).toEqual(expect.arrayContaining([{ type: 'isDownload', data: { percent: 100 } }, DOWNLOADED]))
  // Asks for the feed again, but its checksum is that of the installer at hand, so `/setup.exe` is
  // not fetched a second time.
  await tell('downloadNow')
  expect(asked.filter((path) => path === '/setup.exe')).toHaveLength(1)
  await tell('installNow')
  expect(readFileSync(desktop.installation!.startedInstallers[0]!, 'utf8')).toBe('installer')
  expect([program.exit.mock.calls, app.store.get('appUpdated')]).toEqual([[[0]], true])
})

test('an installer with one changed byte is neither kept nor run, also when it changes on the disk', async () => {
  const mismatch = { type: 'updateError', data: 'sha512校验失败' }
  // "instaMler" is as long as "installer", so that only the checksum can tell them apart.
  const damaged = await openInstalled('mac', installerFor('mac', 'instaMler'))
  expect([(await damaged.offer(true)).at(-1), damaged.downloads()]).toEqual([mismatch, {}])

  const { offer, tell, folder, desktop } = await openInstalled('mac', installerFor('mac'))
  await offer(true)
  // Changed after the check that followed the download: this reaches the second `verify`, in
  // `installNow`. The name is "kovra" with the extension of "setup.exe".
  writeFileSync(join(folder, 'updates/installer/kovra.exe'), 'something else')
  // The array is evaluated from left to right, so the started installers are read after the
  // attempt.
  expect([await tell('installNow'), desktop.installation!.startedInstallers]).toEqual([[mismatch], []])
})

test.each([
  ['mac', 'app-mac-arm64.zip'],
  ['windows', 'app-win-arm64.zip'],
] as const)(
  'on %s an archive touches nothing before it is installed, by a restart or at the quit',
  async (system, name) => {
    for (const isQuit of [false, true]) {
      const { offer, tell, resources, program, app, downloads } = await openInstalled(system, {
        [name]: archiveOf(NEW),
      })
      // The download is complete, yet the resources are still exactly the old ones.
      expect([(await offer(false)).at(-1), filesIn(resources)]).toEqual([DOWNLOADED, OLD])
      await (isQuit ? app.events.quitInOrder() : tell('installAndReluanch'))
      expect(filesIn(resources)).toMatchObject({ ...OLD, ...NEW })
      // Both ways record the update and clear the download folder. Only the restart that the user
      // asked for relaunches the client.
      expect([program.relaunch.mock.calls.length, app.store.get('appUpdated'), downloads()]).toEqual([
        isQuit ? 0 : 1,
        true,
        {},
      ])
    }
  },
)

// The rows stop at different checks: the CRC of the content, the name that stands twice, the
// search for the end record, `leadsOut` for the three paths, and `isSafeSource` for the redirect.
// The end record takes 22 bytes here, so cutting off 30 removes it whole.
test.each([
  ['a changed byte', withChanged(archiveOf(NEW), 'new code', 'new cove')],
  ['a changed name', withChanged(archiveOf(NEW), 'main.js', 'mail.js')],
  ['a missing end', archiveOf(NEW).subarray(0, -30)],
  ['an entry that climbs out', archiveOf({ ...NEW, 'app/../../x': 'x' })],
  ['an entry that climbs out on Windows', archiveOf({ ...NEW, '..\\x': 'x' })],
  ['an entry with a whole path', archiveOf({ ...NEW, '/tmp/x': 'x' })],
  ['a redirect to a plain connection', 'http://updates.example/app.zip'],
])('an archive with %s is refused', async (_, body) => {
  const { offer, tell, resources, downloads, program } = await openInstalled('mac', {
    'app-mac-arm64.zip': body,
  })
  expect((await offer(false)).at(-1)).toEqual(FAILED)
  // After a refusal no archive waits, so `install` answers false, and neither the files nor the
  // running client are touched.
  await tell('installNow')
  expect([filesIn(resources), downloads(), program.relaunch.mock.calls]).toEqual([OLD, {}, []])
})

test('nothing comes over a plain connection but from the local service, and no archive for Linux', async () => {
  const other = await openInstalled('mac', { 'app.zip': archiveOf(NEW) })
  const { offer } = await openInstalled('mac', {})
  expect(await offer(false, { upDateUrl: `${other.url}/app.zip` })).toEqual([FAILED])
  // The full updater announces its check before it asks for the feed, so here the failure is the
  // last message and not the only one.
  expect((await offer(true, { upDateUrl: other.url })).at(-1)).toEqual(FAILED)
  const linux = await openInstalled('linux', {})
  // Only somebody who asks for it hears of that.
  expect([await linux.offer(false), await linux.tell('downloadNow')]).toEqual([[], [FAILED]])
  // Refused before a connection is made: neither server saw a request.
  expect([other.asked, linux.asked]).toEqual([[], []])
})

test('a copy that breaks off on Windows is undone, and that version is not fetched again', async () => {
  const { offer, tell, resources, desktop, asked } = await openInstalled('windows', {
    'app-win-arm64.zip': archiveOf(NEW),
  })
  const { asAdministrator } = desktop.installation!
  let hasFailed = false
  vi.spyOn(desktop.installation!, 'asAdministrator').mockImplementationOnce((name, work) =>
    asAdministrator(name, (run) =>
      work(async (program, args) => {
        // `args[1]` is the target of a copy. The copies to the fresh folder and to the backup
        // pass; the first one onto the resources breaks off, leaving "ne" in `main.js`.
        // `hasFailed` then lets the copy that puts the backup back go through, though it has the
        // same target.
        if (args[1] !== resources || hasFailed) return run(program, args)
        hasFailed = true
        writeFileSync(join(resources, 'app/main.js'), 'ne')
        throw new Error('The disk is full')
      }),
    ),
  )
  await offer(false)
  expect([await tell('installNow'), filesIn(resources)]).toEqual([[FAILED], OLD])
  // On Windows the failure is stored under the version. The next offer stays silent, an explicit
  // request hears of the failure, and the count of requests remains 1.
  expect([await offer(false), await tell('downloadNow'), asked.length]).toEqual([[], [FAILED], 1])
})

test.each(['mac', 'windows'] as const)(
  'on %s files that were changed or added after the download are not installed',
  async (system) => {
    // A changed file fails its checksum on both systems. An added one makes the count differ on
    // Windows, which refuses the whole; a Mac copies just the files it has checksums for and
    // leaves the added one behind. So the test looks at the contents and not at the messages.
    for (const name of ['app/main.js', 'app/added.js']) {
      const { offer, tell, resources, folder } = await openInstalled(system, {
        [`app-${system === 'mac' ? 'mac' : 'win'}-arm64.zip`]: archiveOf(NEW),
      })
      await offer(false)
      writeFileSync(join(folder, 'updates/archive/unpacked', name), 'somebody else')
      await tell('installNow')
      expect(Object.values(filesIn(resources))).not.toContain('somebody else')
      // On Windows the checked copy and the backup lie beside the resources, under their name with
      // a dot and more. Both must be gone, also after a refusal.
      expect(
        readdirSync(join(resources, '..')).filter((other) => other.startsWith(`${basename(resources)}.`)),
      ).toEqual([])
    }
  },
)

test('a link in place of a new file is laid down as the file that was checked', async () => {
  const { offer, tell, resources, folder } = await openInstalled('mac', {
    'app-mac-arm64.zip': archiveOf({ ...NEW, 'app/fresh.js': 'fresh' }),
  })
  await offer(false)
  const [unpacked, elsewhere] = ['updates/archive/unpacked/app/fresh.js', 'elsewhere.js'].map((name) =>
    join(folder, name),
  ) as [string, string]
  // The link leads to the very content that was unpacked, so the checksum matches. Were the link
  // itself copied, the write after the installation would change the installed file too.
  renameSync(unpacked, elsewhere)
  symlinkSync(elsewhere, unpacked)
  await tell('installNow')
  writeFileSync(elsewhere, 'somebody else')
  expect(readFileSync(join(resources, 'app/fresh.js'), 'utf8')).toBe('fresh')
})

test('the host takes no release that is older than itself, nor its own', async () => {
  const { offer, tell, asked } = await openInstalled('mac', { 'app-mac-arm64.zip': archiveOf(NEW) })
  await offer(false)
  // The archive of 1.3.0 is already waiting. Offering an older or equal version makes `Updates`
  // drop the release it holds, so even `installNow` does nothing and says nothing.
  for (const version of ['1.2.2', '1.2.3'])
    expect([await offer(false, { version }), await tell('installNow')]).toEqual([[], []])
  expect(asked).toHaveLength(1)
})

test('an archive that cannot be laid over the files of a Mac leaves them as they were', async () => {
  const { offer, tell, resources } = await openInstalled('mac', {
    'app-mac-arm64.zip': archiveOf({ ...NEW, 'other/x': 'x' }),
  })
  // Puts a plain file where the archive needs a folder. Its copy "other.new" is a file as well, so
  // writing "other/x" into it fails while the new folders are still being built, before anything
  // is renamed.
  cpSync(join(resources, 'app/kept.js'), join(resources, 'other'))
  await offer(false)
  // The comparison is exact, so it also shows that no ".new" copy stays behind.
  expect([await tell('installNow'), filesIn(resources)]).toEqual([[FAILED], { ...OLD, other: 'kept' }])
})
