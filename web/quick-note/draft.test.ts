import { expect, test } from 'vitest'
import { usePageData, type DataLayer } from '@web/data'
import { SimulatedBrowser } from '@web/services/testing'
import { createPageStore, pageStorage } from '@web/store'
import { DRAFT_KEY, forgetStoredDraft } from './draft'

test.each([
  ['<p>call Ben</p>', null],
  ['<p>call B</p>', null],
  ['<p>call Ben</p><p>and Ana</p>', 'kept'],
  ['<p>buy milk</p>', 'kept'],
])('a draft %s beside the stored note "call Ben" is %s', async (draft, outcome) => {
  createPageStore(new SimulatedBrowser().openWindow().storage)
  const getNewMemoList = async () => ({ total: 1, memos: [{ content: '<p>call Ben</p>' }] })
  usePageData({ DBUtil: { getNewMemoList } } as unknown as DataLayer)
  pageStorage.set(DRAFT_KEY, draft)
  await forgetStoredDraft()
  expect(pageStorage.get(DRAFT_KEY)).toBe(outcome && draft)
})
