/*
 * Checks that the tag, day and kind counts stay right when memos are written only through the
 * `memos` table. Each test opens a database of its own, writes through Dexie, then reads back the
 * `tags` and `counts` rows, which no test writes itself. The sums made by difference are also held
 * against a full recount.
 */
import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { expect, test } from 'vitest'
import { tagsIn } from '@common/memos/tagRule'
import { recountMemos } from './readCounts'
import { LocalDatabase } from '../database'
import type { MemoRecord } from '../records'

let written = 0
function memo(content: string, changes: Partial<MemoRecord> = {}): MemoRecord {
  // Read before `written` goes up: `m0` gets 1,700,000,000 and `m1` 40,000 seconds more, so a run
  // of memos spreads over several days.
  const seconds = 1_700_000_000 + written * 40_000
  return {
    slug: `m${written++}`,
    content,
    tags: tagsIn(content),
    created_at: '',
    created_at_long: seconds,
    local_updated_at_long: seconds,
    deleted_at_long: 0,
    pin: 0,
    ...changes,
  }
}

const open = () => new LocalDatabase({ indexedDB: new IDBFactory(), IDBKeyRange })

async function counted(database: LocalDatabase) {
  const tags = await database.tags.toArray()
  return {
    tags: Object.fromEntries(tags.map((tag) => [tag.name, tag.count])),
    counts: await database.counts.toArray(),
  }
}

test('every way to write memos keeps the counts of tags, days and kinds', async () => {
  const database = open()
  const { memos } = database
  const file = { id: 1, name: 'a.png', type: 'image/png' }
  await memos.bulkAdd([memo('#a/b x'), memo('#a'), memo('y', { files: [file] })])
  const keys = await memos.toCollection().primaryKeys()
  // Started together, the four writes would read the same old rows if they did not queue by
  // transaction. The two puts and the first `modify` each add one to `c`, hence 3.
  await database.transaction('rw', memos, () =>
    Promise.all([
      memos.put(memo('#c')),
      memos.put(memo('#c #d')),
      memos
        .where('id')
        .equals(keys[1]!)
        .modify((row) => void (row.tags = ['a', 'c'])),
      memos
        .where('id')
        .equals(keys[0]!)
        .modify((row) => void (row.deleted_at_long = 5)),
    ]),
  )
  expect((await counted(database)).tags).toEqual({ a: 1, c: 3, d: 1 })
  await memos.delete(keys[1]!)
  // The puts took the keys after `keys[2]`, so this spares `#c` and removes `#c #d`: `c` falls
  // from 2 to 1, and `d` loses its row at 0.
  await memos
    .where('id')
    .above(keys[2]! + 1)
    .delete()

  const byDifference = await counted(database)
  expect(byDifference.tags).toEqual({ c: 1 })
  expect(byDifference.counts.find(({ name }) => name === 'totals')?.counts).toEqual({
    live: 2,
    image: 1,
    no_tag: 1,
  })
  expect(await recountMemos(database)).toEqual([])
  // A month that loses its last memo keeps a row with empty `counts`, which a recount does not
  // write.
  const nonEmpty = ({ counts }: { counts: object }) => Object.keys(counts).length > 0
  expect((await counted(database)).counts).toEqual(byDifference.counts.filter(nonEmpty))

  await memos.clear()
  expect(await counted(database)).toMatchObject({ tags: {}, counts: [{ name: 'totals', counts: {} }] })
})

test('what could not be written is not counted', async () => {
  const database = open()
  await database.memos.add(memo('#a', { slug: 'taken' }))
  const before = await counted(database)
  await expect(database.memos.bulkAdd([memo('#a #b'), memo('#a', { slug: 'taken' })])).rejects.toThrow()
  // The memo is already counted when the error aborts the transaction. Both roll back together, so
  // `a` stays at 2.
  const failing = database.transaction('rw', database.memos, async () => {
    await database.memos.add(memo('#a'))
    throw new Error('no')
  })
  await expect(failing).rejects.toThrow('no')
  const after = await counted(database)
  // Outside a transaction of its caller, the rows that could be added stay.
  expect([before.tags, after.tags]).toEqual([{ a: 1 }, { a: 2, b: 1 }])
})

test('a path is last used when a memo gets it, not when the memo is edited', async () => {
  const database = open()
  const record = memo('#a', { local_updated_at_long: 100, created_at_long: 100 })
  const id = await database.memos.add(record)
  // For `a` the edit takes one away and adds one, so its row is not touched and keeps 100; only
  // `b` is new at 200.
  await database.memos
    .where('id')
    .equals(id)
    .modify((row) => void Object.assign(row, { tags: ['a', 'b'], local_updated_at_long: 200 }))
  const times = (await database.tags.toArray()).map(({ name, latest_used_at }) => [name, latest_used_at])
  expect(times).toEqual([
    ['a', 100],
    ['b', 200],
  ])
})
