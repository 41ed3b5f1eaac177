import { expect, test } from 'vitest'
import { openDataLayer } from './testing/dataLayer'

test('a database moves as one text, with the pictures that are not uploaded yet, and a damaged text changes nothing', async () => {
  const { DBUtil: old } = openDataLayer()
  const file = new File(['picture'], 'a.png', { type: 'image/png' })
  await old.addMemo({ content: '<p>#a/b one</p>', files: [{ id: 0, type: 'image', name: 'a.png', file }] })
  await old.addMemo({ content: '<p>#a two</p>' })
  const text = await old.exportData()

  const { DBUtil, context } = openDataLayer()
  await DBUtil.addMemo({ content: '<p>#gone</p>' })
  await expect(DBUtil.importData('{"memos": [{"slug": "x"}, {"slug": "x"}]}')).rejects.toThrow()
  expect((await DBUtil.getMemos()).total).toBe(1)
  await DBUtil.importData(JSON.stringify({ ...JSON.parse(text), unknown: [] }))
  const { memos, total } = await DBUtil.getMemos()
  expect([total, await context.database.memo_actions.count()]).toEqual([2, 2])
  const moved = memos.find(({ files }) => files?.length)!.files![0]!.file as File
  expect([moved.name, moved.type, await moved.text()]).toEqual(['a.png', 'image/png', 'picture'])
  expect(await DBUtil.getAllTags()).toEqual({
    tags: [{ name: 'a', value: 2, children: [{ name: 'b', value: 1, children: [] }] }],
  })
})
