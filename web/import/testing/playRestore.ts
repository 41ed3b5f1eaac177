/* eslint-disable kovra/layers -- a backup is what the export writes */
/**
 * Random memos of an account are exported. Then they come back into the same account or an empty one, whose user goes on
 * with some of them meanwhile; the import is cut off at a random place and done again, perhaps on another device.
 */
import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { getMemoUrl, memoUrls } from '@common/pages/memoAddress'
import { createClient, type Client, usePageData } from '@web/data'
import type { FileEntry } from '../engine/paths'
import { readKovraExportFolder } from '../engine/exportReader'
import { importLocally } from '../engine/localImport'
import { usePageServices } from '@web/services'
import { createTestPage, SimulatedBrowser } from '@web/services/testing'
import { openMemoSource } from '@web/sharing/export/memoSource'
import { htmlForm } from '@web/sharing/export/page/exportPage'
import type { TestService } from '../../../tests/support/service'
import { Chance } from '../../../tests/sync/chance'

const TEXTS = [
  '<p>Gym</p>',
  '<p>Gym</p>',
  '<p>Gym</p>',
  '',
  '<p>a &lt;b&gt; &amp; c</p><p></p>',
  '<p>#one two</p>',
]
const FIRST_SECOND = Date.UTC(2024, 2, 5, 8) / 1000

type User = { id: number; email: string }

/** A device of its own, whose page is now the one that imports and exports. */
async function openDevice(service: TestService, user: User): Promise<Client> {
  const clock = {
    now: Date.now,
    setTimeout: (run: () => void, delay: number) => setTimeout(run, delay) as never,
    clearTimeout,
  }
  const browser = new SimulatedBrowser({ clock, fetch: service.fetch })
  browser.stored.set('me', JSON.stringify(user))
  const window = browser.openWindow({ database: { indexedDB: new IDBFactory(), IDBKeyRange } })
  const client = createClient(window, createTestPage(user))
  client.authSession.applyAuth(await service.signIn(user.email))
  usePageServices(client)
  usePageData(client)
  await sync(client)
  return client
}

async function sync({ DBUtil }: Client): Promise<void> {
  // What the service answers to a create may itself have to be sent, such as links between new memos.
  for (let round = 0; round < 5; round++) {
    while ((await DBUtil.syncWithPromise()).code === 'SYNCING')
      await new Promise((resolve) => setTimeout(resolve, 5))
    if (!(await DBUtil.getTotalActionCount())) return
  }
}

async function writeMemos({ DBUtil }: Client, chance: Chance, count: number): Promise<void> {
  const slugs: string[] = []
  for (let place = 0; place < count; place++) {
    const files = []
    for (let left = chance.below(4) - 1; left > 0; left--) {
      const file = new File([new Uint8Array(1 + chance.below(3))], `${place}.png`, { type: 'image/png' })
      const outcome = await DBUtil.uploadFile({ file })
      if (outcome.kind === 'done') files.push(outcome.data)
    }
    const link = slugs.length && !chance.below(3) ? `<p>${getMemoUrl(chance.pick(slugs))} </p>` : ''
    const content = chance.pick(TEXTS) + link
    const memo = await DBUtil.addMemo(
      {
        content: content || (files.length ? '' : '<p>-</p>'),
        created_at_long: FIRST_SECOND + chance.below(count),
        files,
        file_ids: files.map(({ id }) => id),
      },
      true,
    )
    if (memo instanceof Error) throw memo
    slugs.push(memo.slug)
  }
}

/** What the export writes into a folder. */
async function exportAll(service: TestService): Promise<FileEntry[]> {
  const { pages } = await openMemoSource(null, new AbortController().signal)
  const files = new Map<string, Blob>()
  let total = 0
  let blocks = ''
  for await (const memos of pages())
    for (const memo of memos) {
      total++
      blocks += htmlForm.block(memo)
      for (const { path, file } of memo.attachments)
        files.set(path, await (await service.fetch(file.url!)).blob())
    }
  const [head, tail] = htmlForm.frame({ userName: 'Ana', date: '', total, months: [], tags: [] })
  files.set('Ana的笔记.html', new Blob([head, blocks, tail]))
  return Array.from(files, ([path, blob]) => ({ path, getFile: async () => blob }))
}

/** Answers how many memos were stored. Cut off, it ends at once, as a page that is closed. */
async function restore(entries: FileEntry[], cutAfter = Infinity): Promise<number> {
  const { memos, getMediaBlobByPath } = await readKovraExportFolder({ name: '', entries })
  let looks = 0
  const { imported, failed, missingMedia } = await importLocally(memos, {
    isOwnExport: true,
    getMediaBlobByPath,
    batchSize: 2,
    resolveDuplicateStrategy: async () => 'skip',
    shouldCancel: () => ++looks > cutAfter,
  })
  if (failed || missingMedia) throw new Error(`${failed} memos and ${missingMedia} attachments failed`)
  return imported
}

/**
 * The service lost its data, and an older backup took its place: what was written since is in an export alone. Answers the
 * beginnings of the memos after it came back twice, and those of another account that had taken an earlier export.
 */
export async function playOlderBackup(service: TestService): Promise<string[][]> {
  const [owner, other] = ['backup@example.org', 'other-backup@example.org']
  let device = await openDevice(service, { ...(await service.addAccount({ email: owner })), email: owner })
  const { memos } = device.context.database
  for (const content of ['<p>bread</p>', '<p>plan</p>', `<p>long${' word'.repeat(7000)}</p>`])
    await device.DBUtil.addMemo({ content, created_at_long: FIRST_SECOND }, true)
  await sync(device)
  const backup = await memos.toArray()
  const earlier = await exportAll(service)
  await device.DBUtil.editMemo({ memo_id: backup[1]!.id!, content: '<p>plan, finished</p>' }, true)
  await device.DBUtil.editMemo({ memo_id: backup[2]!.id!, pin: 1 }, true)
  await sync(device)
  const entries = await exportAll(service)
  await memos.bulkPut(backup)
  const read = async () =>
    (await device.context.database.memos.toArray()).map(({ content }) => content.slice(3, 11)).sort()
  for (let time = 0; time < 2; time++) await restore(entries)
  const restored = await read()
  device = await openDevice(service, { ...(await service.addAccount({ email: other })), email: other })
  for (const one of [earlier, entries]) await restore(one)
  return [restored, await read()]
}

/** All that a reader sees of the live memos; a link is the time of its memo. */
async function read(service: TestService, { email }: User): Promise<Map<string, string>> {
  const memos = (await service.memos(email)).filter(({ deleted_at }) => !deleted_at)
  const times = new Map(memos.map(({ slug, created_at }) => [slug, created_at]))
  return new Map(
    memos.map(({ slug, content, created_at, files = [] }) => [
      slug,
      [
        created_at,
        content.replace(memoUrls(), (_, target: string) => `→ ${times.get(target)}`),
        ...files.map(({ name, size }) => `${name} ${size}`),
      ].join(' | '),
    ]),
  )
}

const withoutLinks = (text: string) => text.replace(/→ [-\w: ]*/g, '→')

export async function playRestore(service: TestService, seed: number) {
  const chance = new Chance(seed)
  const email = `${seed}@example.org`
  const owner = { ...(await service.addAccount({ email })), email }
  let device = await openDevice(service, owner)
  await writeMemos(device, chance, 4 + chance.below(12))
  await sync(device)
  const entries = await exportAll(service)
  const expected = [...(await read(service, owner)).values()]

  let target = owner
  if (chance.below(3)) {
    const other = `other-${email}`
    target = { ...(await service.addAccount({ email: other })), email: other }
    device = await openDevice(service, target)
    await restore(entries, chance.below(60))
    await sync(device)
  }
  // Their user goes on with some of them: what was edited stays, what was thrown away comes back.
  const linked = (await service.memos(target.email)).map(({ content }) => content).join()
  for (const [slug, text] of await read(service, target)) {
    // A link may still lead nowhere: its memo did not arrive.
    const places = expected.flatMap((one, place) => (withoutLinks(one) === withoutLinks(text) ? place : []))
    const what = chance.below(6)
    const memo = await device.DBUtil.findMemo(undefined, slug)
    if (what === 0 && !linked.includes(slug)) await device.DBUtil.deleteMemo(memo!, true)
    if (what !== 1 || places.length > 1) continue
    await device.DBUtil.editMemo({ memo_id: memo!.id!, content: `<p>edited ${slug}</p>` }, true)
    await sync(device)
    expected[places[0]!] = (await read(service, target)).get(slug)!
  }
  await sync(device)

  if (!chance.below(2)) device = await openDevice(service, target)
  await restore(entries, chance.below(60))
  if (!chance.below(2)) await sync(device)
  await restore(entries)
  await sync(device)
  const restored = [...(await read(service, target)).values()]
  return { expected: expected.sort(), restored: restored.sort(), again: await restore(entries) }
}
