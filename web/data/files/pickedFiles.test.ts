/*
 * Checks how the contents of picked files are kept apart from the rows that refer to them: stored
 * once, handed back as files, moved out of older rows, rolled back with a failed write and swept
 * when unused. Reads through the data layer show what callers get, those through `stored` what the
 * tables hold. Tests that need a cold start close one layer and open another on the same
 * `platform`, which is new for each test.
 */
import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { beforeEach, expect, test, vi } from 'vitest'
import { DAY_MS } from '@common/durations'
import { createServices } from '@web/services'
import { createTestPage, SimulatedBrowser } from '@web/services/testing'
import type { MemoFile, MemoRecord } from '../records'
import { openDataLayer, openWindows } from '../testing/dataLayer'
import { sweepPickedFiles } from './sweepPickedFiles'

const picture = (text: string, id = 0): MemoFile => ({
  id,
  type: 'image',
  name: `${text}.png`,
  file: new File([text], `${text}.png`, { type: 'image/png' }),
})

const draft = (id: string) => ({ key: 'draft:new', id })

type Layer = ReturnType<typeof openDataLayer>

/** What the platform itself finds in a table. */
async function stored({ context }: Pick<Layer, 'context'>, table: string): Promise<unknown[]> {
  // backendDB() is the bare IndexedDB connection beneath the middleware, so rows come with their
  // `keptAs` references and not with files.
  const reading = context.database.backendDB().transaction(table).objectStore(table).getAll()
  await new Promise((resolve) => (reading.onsuccess = resolve))
  return reading.result
}

const textsOf = (files: MemoFile[] = []) =>
  Promise.all(files.map(async ({ file }) => [(file as File).name, file!.type, await file!.text()]))

/** The same database after a restart: nothing is known of the files that were read before. */
async function openAgain(platform: { indexedDB: IDBFactory; IDBKeyRange: typeof IDBKeyRange }) {
  // The maps in pickedFiles.ts live as long as their module. Only an import after the reset gets
  // empty ones, so that contents must come from the table.
  vi.resetModules()
  const { createDataLayer } = await import('../client')
  const browser = new SimulatedBrowser()
  return createDataLayer(createServices(browser.openWindow({ database: platform }), createTestPage()))
}

let platform: { indexedDB: IDBFactory; IDBKeyRange: typeof IDBKeyRange }

beforeEach(() => {
  platform = { indexedDB: new IDBFactory(), IDBKeyRange }
})

test('a picture is stored once, however often the rows that have it are written, and is a file for whoever reads them', async () => {
  const first = await openAgain(platform)
  const [a, b] = [picture('a'), picture('b')]
  await first.DBUtil.saveDraftFiles(draft('x'), { files: [a] })
  // placeOf knows `a` from the first save, so this one adds a content for `b` alone.
  await first.DBUtil.saveDraftFiles(draft('x'), { files: [a, b] })
  await first.DBUtil.addMemo({ content: '<p>one</p>', files: [a, b] }, true, draft('x'))
  first.close()

  const layer = await openAgain(platform)
  const { memos, files } = layer.context.database
  // A first query opens the database; backendDB() has no connection to give before that.
  await memos.count()
  const before = await stored(layer, 'pickedFiles')
  expect(before).toHaveLength(2)
  for (const content of ['two', 'three'])
    await memos.toCollection().modify((memo) => void (memo.content = content))
  await memos.bulkPut(await memos.filter(({ files }) => files!.every(({ file }) => !!file)).toArray())
  expect(await stored(layer, 'pickedFiles')).toEqual(before)
  expect(JSON.stringify([await stored(layer, 'memos'), await stored(layer, 'files')])).not.toContain('bytes')

  const whole = [
    ['a.png', 'image/png', 'a'],
    ['b.png', 'image/png', 'b'],
  ]
  // Between them these go through query, openCursor and getMany, each of which has its own wrapper
  // in referringTable.
  const reads = [
    memos.toArray(),
    memos.filter(() => true).toArray(),
    memos.bulkGet([1]),
    memos.where('id').above(0).toArray(),
  ]
  for (const read of reads) expect(await textsOf((await read)[0]!.files)).toEqual(whole)
  expect((await textsOf(await files.toArray())).sort()).toEqual(whole)
  layer.close()
})

test('a cursor goes on to the next row when files must be looked up first, and hands on what goes wrong', async () => {
  const first = await openAgain(platform)
  for (const text of ['a', 'b', 'c']) await first.DBUtil.addMemo({ content: text, files: [picture(text)] })
  first.close()
  const { context, close } = await openAgain(platform)
  const { memos } = context.database
  const seen: string[] = []
  // The size is 1 only if the File is there before the filter runs; a bare reference would give
  // 'aundefined'. The throw at 'b' ends the walk, so this filter never sees 'c'.
  const failing = memos.filter(({ content, files }) => {
    seen.push(content + files![0]!.file!.size)
    if (content === 'b') throw new Error('enough')
    return true
  })
  await expect(failing.toArray()).rejects.toThrow('enough')
  const last = await memos
    .reverse()
    .filter((memo) => memo.files![0]!.file!.size === 1)
    .first()
  expect([seen, last!.content]).toEqual([['a1', 'b1'], 'c'])
  close()
})

test('rows of older versions, with the content in them, are read, and hold it no longer once they are written', async () => {
  const layer = openDataLayer()
  await layer.DBUtil.addMemo({ content: 'old', files: [picture('a', 0), picture('b', 0)] })
  const { database } = layer.context
  const [row] = (await stored(layer, 'memos')) as { files: object[] }[]
  const store = database.backendDB().transaction('memos', 'readwrite').objectStore('memos')
  const bytes = new TextEncoder().encode('old a').buffer
  // Both older forms: bytes with a name and type beside them, and a bare Blob, which has no name.
  const old = [{ bytes, name: 'a.png', type: 'image/png' }, new Blob(['old b'], { type: 'image/png' })]
  // Written past the middleware, since keepContents would put a reference in the Blob's place.
  const writing = store.put({
    ...row,
    files: row!.files.map((file, index) => ({ ...file, file: old[index] })),
  })
  await new Promise((resolve) => (writing.onsuccess = resolve))

  const whole = [
    ['a.png', 'image/png', 'old a'],
    [undefined, 'image/png', 'old b'],
  ]
  expect(await textsOf((await database.memos.toArray())[0]!.files)).toEqual(whole)
  // modify gets the row with files made from both forms and puts it back, so keepContents now
  // stores each content in a row of its own.
  await database.memos.toCollection().modify((memo) => void (memo.content = 'new'))
  const [written] = (await stored(layer, 'memos')) as { files: { file: object }[] }[]
  const reference = ['keptAs', 'name', 'type']
  expect(written!.files.map(({ file }) => Object.keys(file))).toEqual([reference, reference])
  expect(await textsOf((await database.memos.toArray())[0]!.files)).toEqual(whole)
})

test('a write that fails leaves no row that names a picture which is not there', async () => {
  const layer = openDataLayer()
  const { database } = layer.context
  const file = picture('a')
  // The throw comes after the content was added, so the abort takes back both rows while placeOf
  // still names the lost one. The next save must find that key missing from the table and store
  // the content again.
  const failing = database.transaction('rw', database.drafts, async () => {
    await database.drafts.put({ key: 'x', files: [file] })
    throw new Error('full')
  })
  // Begun before the first has failed.
  const next = layer.DBUtil.saveDraftFiles(draft('y'), { files: [file] })
  await expect(failing).rejects.toThrow('full')
  await next
  expect(await stored(layer, 'pickedFiles')).toHaveLength(1)
  expect(await textsOf((await layer.DBUtil.getDraftFiles('y'))!.files)).toEqual([['a.png', 'image/png', 'a']])
})

test('pictures go when nothing has needed them for a day: memos, those in the bin too, and drafts keep theirs', async () => {
  const [layer, other] = openWindows(2)
  const { DBUtil, context } = layer!
  const { clock } = context.services.environment
  const [start, now] = [clock.now(), vi.spyOn(clock, 'now')]
  const sweepAfter = (days: number) => {
    now.mockReturnValue(start + days * DAY_MS)
    return sweepPickedFiles(context)
  }
  const kept = async () => ((await stored(layer!, 'pickedFiles')) as { content: Blob }[]).length

  const uploaded = picture('uploaded')
  await DBUtil.addMemo({ content: 'live', files: [picture('live')] })
  const binned = await DBUtil.addMemo({ content: 'binned', files: [picture('binned')] })
  await DBUtil.deleteMemo(binned as MemoRecord)
  await DBUtil.saveDraftFiles(draft('x'), { files: [picture('draft'), uploaded] })
  // Leaves out `uploaded`. Neither picture has a uid, so unite takes them for one entry and does
  // not bring the second back from the stored row.
  await DBUtil.saveDraftFiles(draft('x'), { files: (await DBUtil.getDraftFiles('x'))!.files.slice(0, 1) })
  // At day 0 nothing needs `uploaded` any more, but it may go only from day 1 on, so all four are
  // still there at 0.5.
  await sweepAfter(0)
  await sweepAfter(0.5)
  expect(await kept()).toBe(4)
  await sweepAfter(1)
  expect(await kept()).toBe(3)
  await sweepAfter(2)
  expect(await kept()).toBe(3)

  // A view that still has the file stores it again, in whatever window.
  await other!.DBUtil.addMemo({ content: 'late', files: [uploaded] })
  // keepContents looks in the table, finds no row for this file since the sweep and adds its
  // content under a new key: three kept and this one.
  expect(await kept()).toBe(4)
})
