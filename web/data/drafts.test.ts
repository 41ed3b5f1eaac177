/*
 * Checks that files saved for an unfinished text are seen by its own user alone, and that storing
 * a memo marks the draft as over. The first test changes users by opening one page after another
 * on a shared in-memory database; the second stays in one data layer and sets a failing edit
 * against a successful one.
 */
import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { expect, test } from 'vitest'
import { createServices } from '@web/services'
import { createTestPage, SimulatedBrowser } from '@web/services/testing'
import { createDataLayer } from './client'
import type { MemoRecord } from './records'
import { openDataLayer } from './testing/dataLayer'

const ANA = 1
const BEN = 2
const DRAFT = { key: 'draft:new', id: 'a' }

test('files of a draft wait for their owner, until the draft is a memo', async () => {
  const browser = new SimulatedBrowser()
  const database = { indexedDB: new IDBFactory(), IDBKeyRange }
  // Signs in as `id` by writing `me` before the page opens. The await inside `try` holds back the
  // close until the answer is there.
  const as = async <Answer>(
    id: number,
    use: (data: ReturnType<typeof createDataLayer>['DBUtil']) => Answer,
  ) => {
    browser.stored.set('me', JSON.stringify({ id }))
    const page = createDataLayer(createServices(browser.openWindow({ database }), createTestPage()))
    try {
      return await use(page.DBUtil)
    } finally {
      page.close()
    }
  }
  const picture = { id: 0, name: 'tea.png', type: 'image/png', file: new Blob(['tea']) }

  await as(ANA, (data) => data.saveDraftFiles(DRAFT, { files: [picture] }))
  expect(await as(BEN, (data) => data.getDraftFiles('a'))).toBeUndefined()
  expect(await as(BEN, (data) => data.draftsWithFiles())).toEqual([])
  expect(await as(ANA, (data) => data.getDraftFiles('a'))).toMatchObject({ files: [{ name: 'tea.png' }] })
  expect(await as(ANA, (data) => data.draftsWithFiles())).toEqual([DRAFT.key])

  // Another note is being written meanwhile.
  const other = { ...DRAFT, id: 'b' }
  await as(ANA, (data) => data.saveDraftFiles(other, { files: [picture] }))
  await as(ANA, (data) => data.addMemo({ content: '', files: [picture] }, true, DRAFT))
  // An editor may have been about to save its files.
  await as(ANA, (data) => data.saveDraftFiles(DRAFT, { files: [picture] }))
  // The late save found 'a' in storedIds and returned without writing, so only the files of 'b'
  // are left.
  const { over, files } = await as(ANA, (data) => data.getDrafts(DRAFT.key))
  expect([over, [...files.keys()]]).toEqual([['a'], ['b']])
})

test('an edit ends its draft as it is stored, and not where it fails', async () => {
  const { DBUtil } = openDataLayer()
  const memo = (await DBUtil.addMemo({ content: '<p>old</p>' })) as MemoRecord
  const isOver = async () => (await DBUtil.getDrafts(DRAFT.key)).over.includes(DRAFT.id)
  // No memo has this slug, so the edit stores nothing and the draft must stay open.
  await DBUtil.editMemo({ slug: 'none', content: '<p>new</p>' }, true, DRAFT)
  expect(await isOver()).toBe(false)
  await DBUtil.editMemo({ memo_id: memo.id, content: '<p>new</p>' }, true, DRAFT)
  expect(await isOver()).toBe(true)
})
