import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { beforeEach, expect, test } from 'vitest'
import { createServices } from '@web/services'
import { createTestPage, ScriptedService, SimulatedBrowser, testAuth } from '@web/services/testing'
import { createDataLayer, type DataLayer } from './client'

const ANA = 1
const BEN = 2

let browser: SimulatedBrowser
let database: { indexedDB: IDBFactory; IDBKeyRange: typeof IDBKeyRange }

beforeEach(() => {
  browser = new SimulatedBrowser()
  database = { indexedDB: new IDBFactory(), IDBKeyRange }
})

/** Opens a page for whoever is signed in, or for nobody. */
function openAs(id: number | null): DataLayer {
  if (id === null) browser.stored.delete('me')
  else browser.stored.set('me', JSON.stringify({ id }))
  return createDataLayer(createServices(browser.openWindow({ database }), createTestPage()))
}

async function contentsFor(id: number): Promise<string[]> {
  const page = openAs(id)
  const { memos } = await page.DBUtil.getMemos({})
  const queued = await page.DBUtil.getTotalActionCount()
  page.close()
  expect(queued).toBe(memos.length)
  return memos.map(({ content }) => content)
}

const write = ({ DBUtil }: DataLayer, content: string) => DBUtil.addMemo({ content })

/** A page of Ana, who writes a memo where Ben has left one that is not synced. */
async function openAfterBen(): Promise<DataLayer> {
  const bens = openAs(BEN)
  await write(bens, '<p>of Ben</p>')
  bens.close()
  const page = openAs(ANA)
  await write(page, '<p>of Ana</p>')
  return page
}

const writeWithPicture = ({ DBUtil }: DataLayer, text: string) =>
  DBUtil.addMemo({ content: text, files: [{ id: 0, type: 'image', name: text, file: new Blob([text]) }] })

test('what is not synced waits for its owner while others use the machine', async () => {
  const page = openAs(ANA)
  await write(page, '<p>of Ana</p>')
  await page.DBUtil.insertHistory({ slug: 'a', content: '<p>earlier</p>', timestamp: 1 })
  page.close()
  expect(await contentsFor(BEN)).toEqual([])
  const bens = openAs(BEN)
  expect(await bens.DBUtil.getHistoryBySlug('a')).toEqual([])
  await bens.DBUtil.clearDB()
  bens.close()

  expect(await contentsFor(ANA)).toEqual(['<p>of Ana</p>'])
  const again = openAs(ANA)
  expect(await again.DBUtil.getHistoryBySlug('a')).toMatchObject([{ content: '<p>earlier</p>' }])
  again.close()
})

test('a user who signs out leaves no row behind, but what others have not synced', async () => {
  const page = await openAfterBen()
  const { database } = page.context
  await database.history.add({ slug: 'a', content: '<p>earlier</p>', timestamp: 1 })
  await page.DBUtil.cacheTagSort(['family'])
  await page.DBUtil.clearDB()
  const texts = await Promise.all(database.tables.map((table) => table.toArray()))
  expect(JSON.stringify(texts)).toContain('of Ben')
  expect(JSON.stringify(texts)).not.toMatch(/of Ana|earlier|family/)
  page.close()
})

test('signing out while the disk is full leaves what others have not synced', async () => {
  const page = await openAfterBen()
  page.context.database.notes.hook('creating', () => {
    throw new DOMException('The disk is full', 'QuotaExceededError')
  })
  await expect(page.DBUtil.clearDB()).rejects.toThrow('full')
  page.close()
  expect(await contentsFor(BEN)).toEqual(['<p>of Ben</p>'])
})

test('pictures that are not uploaded wait with their owner, and go with who signs out', async () => {
  const bens = openAs(BEN)
  await writeWithPicture(bens, 'of Ben')
  bens.close()
  const page = openAs(ANA)
  await writeWithPicture(page, 'of Ana')
  const { pickedFiles } = page.context.database
  expect(await pickedFiles.count()).toBe(2)
  await page.DBUtil.clearDB()
  const left = await pickedFiles.toArray()
  expect(await Promise.all(left.map(({ content }) => content.text()))).toEqual(['of Ben'])
  page.close()

  const again = openAs(BEN)
  const [memo] = (await again.DBUtil.getMemos({})).memos
  expect(await memo!.files![0]!.file!.text()).toBe('of Ben')
  again.close()
})

test('a memo written after its user signed out is refused: it would reach somebody else, or be lost', async () => {
  const page = openAs(ANA)
  await write(page, '<p>of Ana</p>')
  browser.stored.delete('me')
  await page.DBUtil.clearDB()
  expect(await write(page, '<p>late</p>')).toBeInstanceOf(Error)
  expect(await page.DBUtil.addMemosBatchForImport([{ content: '<p>late</p>' }])).toMatchObject({
    imported: 0,
  })
  page.close()
  expect(await contentsFor(BEN)).toEqual([])
  expect(await contentsFor(ANA)).toEqual([])
})

test('a session of nobody known sends nothing of the last owner to the service', async () => {
  const service = new ScriptedService()
  browser = new SimulatedBrowser({ fetch: service.fetch })
  const anas = openAs(ANA)
  await write(anas, '<p>of Ana</p>')
  anas.close()

  const page = openAs(null)
  page.context.services.authSession.applyAuth(testAuth())
  await expect(page.DBUtil.syncWithPromise()).rejects.toThrow('whose session')
  expect(service.requests).toEqual([])
  page.close()
})

test('a new owner does not upload into the folder of the last', async () => {
  await contentsFor(ANA)
  browser.stored.set('oss_sign', '{}')
  await contentsFor(ANA)
  expect(browser.stored.has('oss_sign')).toBe(true)
  await contentsFor(BEN)
  expect([...browser.stored.keys()]).toEqual(['me'])
})

test('a sync ends with the session in which it began', async () => {
  const service = new ScriptedService()
  browser = new SimulatedBrowser({ fetch: service.fetch })
  const page = openAs(ANA)
  const { authSession } = page.context.services
  authSession.applyAuth(testAuth())
  await write(page, '<p>of Ana</p>')
  service.endpoints['/api/v1/memo/latest_updated_desc'] = () => {
    authSession.clearSession('test')
    authSession.applyAuth(testAuth({ access_token: 'of Ben' }))
    return { code: 0, data: [] }
  }
  service.endpoints['/api/v1/memo/updated/'] = () => ({ code: 0, data: [] })
  await page.DBUtil.syncWithPromise().catch(() => {})
  expect(service.requests.filter(({ headers }) => headers.authorization === 'Bearer of Ben')).toEqual([])
  page.close()
})
