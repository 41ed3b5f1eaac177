import { expect, test } from 'vitest'
import { memo, openDataLayer } from '../testing/dataLayer'

test.each([
  ['exchange their weights', [9, 5, 2], 'bac', [5, 9, 2], 2],
  ['are counted anew above 90, also one that is not named', [95, 93, 92], 'ba', [2, 3, 1], 3],
  ['are told apart where they weigh the same', [1, 1, 1], 'cab', [2, 1, 3], 2],
  ['send nothing when nothing moved', [3, 2, 1], 'abc', [3, 2, 1], 0],
])('pins %s', async (_, before, order, after, edits) => {
  const { DBUtil, context } = openDataLayer()
  const files = [{ id: 7, name: 'a.png', type: 'image' }]
  const memos = [...'abc'].map((slug, at) => memo(`<p>${slug}</p>`, { slug, pin: before[at], files }))
  await context.database.memos.bulkAdd(memos)
  expect(await DBUtil.reorderPins([...order])).toBe(true)
  expect(await context.database.memos.toArray()).toMatchObject(
    memos.map(({ content }, at) => ({ content, pin: after[at], files: [{ id: 7 }] })),
  )
  expect(await DBUtil.getTotalActionCount()).toBe(edits)
})
