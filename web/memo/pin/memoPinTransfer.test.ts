// @vitest-environment jsdom
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { DBUtil, usePageData, type DataLayer } from '@web/data'
import { memo, openDataLayer } from '@web/data/testing/dataLayer'
import { snackbarProviderState } from '@web/kit/snackbar/snackbarService'
import { usePageServices } from '@web/services'
import { useMemoFloatStore } from '@web/store/modules/memoFloat'
import { createPageStorage, usePageStorage } from '@web/store/pageStorage'
import { tellThatBasketIsFull } from './basketIsFull'
import { forgetPinTransfer, pinMemoWithTransfer } from './memoPinTransfer'

// Replaces the alert with a spy, so that no dialog opens and the calls can be counted.
vi.mock('./basketIsFull')

let layer: DataLayer
let account: number
/**
 * One entry for each `onPinned`: the slug that lost its pin, or undefined where none did.
 */
let heard: unknown[]

/**
 * A snackbar that still waits counts before the first one in the list, so that the message of the
 * latest step is read.
 */
const onScreen = () =>
  snackbarProviderState.snackbars.pendingSnackbar ?? snackbarProviderState.snackbars.snackbars[0]
const message = () => onScreen()?.message.replace('components.Memo.messages.', '')
const pinned = () => DBUtil.getPinnedMemoSlugs()
/**
 * `account` is read anew at each call, so a test can change the user between pinning and undo.
 */
const pin = (slug: string) =>
  pinMemoWithTransfer(
    { slug },
    { t: (key) => key, account: () => account, onPinned: (previous) => heard.push(previous?.slug) },
  )
async function undo() {
  // The handler returns nothing that could be awaited, so the end of the undo is seen by the
  // message changing.
  onScreen()!.onButtonClick!()
  await expect.poll(message).not.toBe('pin_transfer_success')
}

beforeEach(async () => {
  layer = openDataLayer()
  usePageServices(layer.context.services)
  usePageData(layer)
  usePageStorage(createPageStorage(layer.context.services.environment.storage))
  setActivePinia(createPinia())
  vi.spyOn(DBUtil, 'isOffline', 'get').mockReturnValue(true)
  account = 1
  heard = []
  // `local_1` stands for a memo that the service does not know yet; pinning it is refused.
  await layer.context.database.memos.bulkAdd(['a', 'b', 'c', 'local_1'].map((slug) => memo(slug, { slug })))
})

test('one memo is pinned at a time, and the former gets its pin back by undo', async () => {
  await pin('a')
  expect([await pinned(), message(), heard]).toEqual([['a'], 'pin_success', [undefined]])
  await pin('b')
  expect([await pinned(), message(), heard]).toEqual([['b'], 'pin_transfer_success', [undefined, 'a']])
  // The transfer itself put `a` into the basket, which is why the undo below takes it out again.
  expect(useMemoFloatStore().memoSlugs).toEqual(['a'])
  await undo()
  expect([await pinned(), message()]).toEqual([['a'], 'pin_transfer_undone'])
  expect(useMemoFloatStore().memoSlugs).toEqual([])
})

test('a full basket stops the transfer, unless the former is in it, where undo leaves it', async () => {
  const basket = useMemoFloatStore()
  // Seven memos leave no room for `a`, so the pin must not move to `b`.
  const others = [...'1234567']
  await layer.context.database.memos.bulkAdd(others.map((slug) => memo(slug, { slug })))
  await basket.updateMemoList(others)
  await pin('a')
  await pin('b')
  expect(await pinned()).toEqual(['a'])
  expect(tellThatBasketIsFull).toHaveBeenCalledOnce()

  // The basket now holds a, 2, 3, 4, 5, 6, 7: as full as before, but `a` needs no new place. The
  // transfer notes that it added nothing, and undo removes nothing.
  await basket.updateMemoList(others.with(0, 'a'))
  await pin('b')
  await undo()
  expect([await pinned(), basket.memoSlugs]).toEqual([['a'], others.with(0, 'a')])
})

// Each case happens between transfer and undo. The first forgets the transfer and leaves no pin;
// the second writes to the database directly, so that only the list of pinned memos, now `b` and
// `c`, gives it away; the third leaves the pins alone and changes just the account.
test.each([
  ['the memo was unpinned by hand', async () => (forgetPinTransfer(), DBUtil.unpinMemo({ slug: 'b' }))],
  [
    'another client pinned one',
    () =>
      layer.context.database.memos
        .where('slug')
        .equals('c')
        .modify((other) => void (other.pin = 3)),
  ],
  ['another user signed in', () => void (account = 2)],
])('no undo once %s', async (_, happens) => {
  await pin('a')
  await pin('b')
  await happens()
  // Taken after the event, so that the comparison shows that the refused undo itself moved no pin.
  const before = await pinned()
  await undo()
  expect([await pinned(), message()]).toEqual([before, 'pin_transfer_changed'])
})

test('nothing changes where two are pinned, or where the service does not know the memo', async () => {
  await pin('local_1')
  expect([await pinned(), message()]).toEqual([[], 'offline_memo_reject'])
  // `DBUtil.pinMemo` does not take the pin from another memo, so two calls make the state that a
  // transfer refuses to touch.
  await DBUtil.pinMemo({ slug: 'a' })
  await DBUtil.pinMemo({ slug: 'b' })
  await pin('c')
  expect([await pinned(), message()]).toEqual([['a', 'b'], 'pin_failed'])
})
