import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { expect, test } from 'vitest'
import { createServices } from '@web/services'
import { createTestPage, SimulatedBrowser } from '@web/services/testing'
import { createDataLayer } from './client'

const ANA = 1
const BEN = 2
const KEY = 'draft:new'

test('files of a draft wait for their owner, until the draft is a memo', async () => {
  const browser = new SimulatedBrowser()
  const database = { indexedDB: new IDBFactory(), IDBKeyRange }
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

  await as(ANA, (data) => data.saveDraftFiles(KEY, [picture]))
  expect(await as(BEN, (data) => data.getDraft(KEY))).toBeUndefined()
  expect(await as(BEN, (data) => data.draftsWithFiles())).toEqual([])
  expect(await as(ANA, (data) => data.getDraft(KEY))).toMatchObject({ files: [{ name: 'tea.png' }] })
  expect(await as(ANA, (data) => data.draftsWithFiles())).toEqual([KEY])

  await as(ANA, (data) => data.addMemo({ content: '', files: [picture] }, true, { key: KEY, id: 'a' }))
  expect(await as(ANA, (data) => data.getDraft(KEY))).toEqual({ key: KEY, storedIds: ['a'], files: [] })
  expect(await as(ANA, (data) => data.draftsWithFiles())).toEqual([])
})
