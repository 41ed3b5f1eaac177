import { Dexie } from 'dexie'
import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { expect, test } from 'vitest'
import { createServices } from '@web/services'
import { createTestPage, SimulatedBrowser } from '@web/services/testing'
import { createDataLayer } from './client'
import { SCHEMA_VERSION } from './schema'
import { memo } from './testing/dataLayer'

const browser = new SimulatedBrowser()

const openPage = (indexedDB: IDBFactory) =>
  createDataLayer(
    createServices(browser.openWindow({ database: { indexedDB, IDBKeyRange } }), createTestPage()),
  )

test('memos of the first clients are still there, and can be searched by what came later', async () => {
  const indexedDB = new IDBFactory()
  const old = new Dexie('kovra', { indexedDB, IDBKeyRange })
  old.version(2.7).stores({ memos: '++id, &slug, content, tags, created_at_long', tags: '++id, &name' })
  await old.table('memos').add({
    slug: 'a',
    content: '<p>#work old</p>',
    tags: ['work'],
    created_at_long: 1_500_000_000,
    deleted_at_long: 0,
    pin: 0,
  })
  old.close()
  const { DBUtil } = openPage(indexedDB)
  expect(await DBUtil.getMemos({ tag: 'work' })).toMatchObject({ total: 1, memos: [{ slug: 'a' }] })
})

test('a database of a newer client stays as it is, and the page is told', async () => {
  const indexedDB = new IDBFactory()
  const newer = new Dexie('kovra', { indexedDB, IDBKeyRange })
  newer.version(SCHEMA_VERSION + 1).stores({ memos: 'slug' })
  await newer.table('memos').add({ slug: 'of another kind' })
  newer.close()

  const { DBUtil, context } = openPage(indexedDB)
  const told: unknown[] = []
  context.services.eventBus.on('showResetDatabase', (shows) => told.push(shows))
  expect(await DBUtil.addMemo({ content: 'x' }).catch((error: Error) => error)).toBeInstanceOf(Error)
  expect(told).toEqual([true])
  expect(DBUtil.isDatabaseNewer).toBe(true)
  expect(await newer.open().then(() => newer.table('memos').toArray())).toEqual([{ slug: 'of another kind' }])
})

test('a page that is open while another one upgrades the database writes nothing more', async () => {
  const indexedDB = new IDBFactory()
  const { DBUtil, context } = openPage(indexedDB)
  await DBUtil.addMemo({ content: 'before' })
  const newer = new Dexie('kovra', { indexedDB, IDBKeyRange })
  newer.version(SCHEMA_VERSION + 1).stores({ memos: '++id, &slug' })
  await newer.open()
  expect(DBUtil.isDatabaseNewer).toBe(true)
  await DBUtil.addMemo({ content: 'after' }).catch(() => {})
  // A sync under way has asked for the database long ago.
  await context.database.memos.add(memo('during')).catch(() => {})
  expect(await newer.table('memos').toArray()).toMatchObject([{ content: 'before' }])
})
