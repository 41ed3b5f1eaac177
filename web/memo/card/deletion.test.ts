// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { DBUtil, usePageData, type MemoRecord } from '@web/data'
import { memo, openDataLayer } from '@web/data/testing/dataLayer'
import { snackbarService } from '@web/kit'
import { eventBus, usePageServices } from '@web/services'
import { deleteMemos } from './deletion'

type Shown = { message: string; onButtonClick: () => void; onClose: () => void }

let memos: MemoRecord[]
/** The snackbars in their order. */
let shown: Shown[]

const live = async () => (await DBUtil.getNewReviewList(['a', 'b'])).map(({ slug }) => slug)
const remove = (place: number) => deleteMemos([memos[place]!], (key) => key)

beforeEach(async () => {
  const layer = openDataLayer()
  usePageServices(layer.context.services)
  usePageData(layer)
  memos = ['a', 'b'].map((slug) => memo(slug, { slug }))
  await layer.context.database.memos.bulkAdd(memos)
  shown = []
  vi.spyOn(snackbarService, 'show').mockImplementation((options) => {
    shown.at(-1)?.onClose()
    shown.push(options as Shown)
    return ''
  })
})

async function undo() {
  const undone = new Promise((resolve) => eventBus.on('memo-list-updated', resolve))
  shown.at(-1)!.onButtonClick()
  await undone
}

test('memos deleted one right after the other come back together', async () => {
  await remove(0)
  await remove(1)
  expect(await live()).toEqual([])
  expect(shown.at(-1)!.message).toMatch(/deletedMany$/)
  await undo()
  expect(await live()).toEqual(['a', 'b'])
})

test('memos that were chosen together come back by their own message alone', async () => {
  await deleteMemos([memos[0]!], (key) => key, 'chosen')
  await remove(1)
  expect(shown.at(-1)!.message).toMatch(/deleted$/)
  await undo()
  expect(await live()).toEqual(['b'])
})

test('what was deleted before stays deleted once its snackbar has left', async () => {
  await remove(0)
  shown.at(-1)!.onClose()
  await remove(1)
  await undo()
  expect(await live()).toEqual(['b'])
})
