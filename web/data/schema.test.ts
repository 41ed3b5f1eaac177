import { Dexie } from 'dexie'
import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { expect, test } from 'vitest'
import { getTotals } from './counts/readCounts'
import { LocalDatabase } from './database'
import { SCHEMA_STEPS } from './schema'
import { memo } from './testing/dataLayer'

const tableNames = (database: Dexie) => [...database.backendDB().objectStoreNames]

test.each(SCHEMA_STEPS.map(([version]) => version))(
  'a database of version %s opens with its memos',
  async (age) => {
    const platform = { indexedDB: new IDBFactory(), IDBKeyRange }
    const old = new Dexie('kovra', platform)
    for (const [version, tables] of SCHEMA_STEPS) if (version <= age) old.version(version).stores(tables)
    await old.table('memos').add(memo('#a/b'))
    old.close()

    const database = new LocalDatabase(platform)
    expect(await database.memos.where('tags').equals('a').toArray()).toMatchObject([{ content: '#a/b' }])
    expect(await getTotals(database)).toMatchObject({ live: 1, no_tag: 0 })
    expect((await database.tags.toArray()).map(({ name, count }) => [name, count])).toEqual([
      ['a/b', 1],
      ['a', 1],
    ])
    const fresh = new LocalDatabase({ indexedDB: new IDBFactory(), IDBKeyRange })
    await fresh.open()
    expect(tableNames(database)).toEqual(tableNames(fresh))
  },
)
