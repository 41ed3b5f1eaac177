/*
 * Exercises the paging of `useMemoPages` against plain arrays in place of the local database. The
 * readers that `openList` passes look at `stored`, `pinned` and `deleted` at the time of each
 * call, so a test changes these between calls to let the data move underneath an open list. The
 * last test brings a source of its own, whose answers it releases by hand and out of order.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { MemoRecord } from '@web/data'
import { useMemoPages } from './useMemoPages'

const memo = (id: number, changes: Partial<MemoRecord> = {}) =>
  ({ id, slug: `m${id}`, ...changes }) as MemoRecord
/**
 * Ids start at 1, because `isSameMemo` compares slugs instead when an id is 0.
 */
const memosUpTo = (count: number) => Array.from({ length: count }, (_, id) => memo(id + 1))

/** What the database holds, in the order of the list. */
let stored: MemoRecord[]
let pinned: MemoRecord[]
let deleted: number[]
beforeEach(() => {
  stored = memosUpTo(50)
  pinned = []
  deleted = []
})

const openList = () =>
  useMemoPages({
    read: async (offset, limit) => ({ total: stored.length, memos: stored.slice(offset, offset + limit) }),
    readPinned: async () => pinned,
    // Goes by `deleted` alone, so a memo that was never in `stored` still counts as existing.
    readAgain: async (memos) => memos.filter(({ id }) => !deleted.includes(id!)),
  })
const idsOf = ({ memos }: ReturnType<typeof openList>) => memos.value.map(({ id }) => id)
const allIds = () => stored.map(({ id }) => id)

test('pages follow each other until the end, without the pinned memos in them', async () => {
  pinned = [stored[2]!, stored[30]!]
  const list = openList()
  await list.loadMemos()
  // Two more pages reach all 50 results; the calls after that return at once because `end` is set.
  for (let page = 0; page < 4; page++) await list.loadMoreMemos()
  expect(idsOf(list)).toEqual([3, 31, ...allIds().filter((id) => id !== 3 && id !== 31)])
  expect(list.end.value).toBe(true)
})

test('what comes and goes meanwhile is neither read twice nor left out', async () => {
  const list = openList()
  await list.loadMemos()
  stored.unshift(memo(100))
  list.addOnTop(stored[0]!, true)
  // The offset goes from 20 to 21 with the new memo and back to 20 here, which is where the unread
  // results begin.
  list.remove(stored.splice(5, 1)[0]!)
  for (let page = 0; page < 2; page++) await list.loadMoreMemos()
  expect(idsOf(list)).toEqual(allIds())
})

test('what only the list has on top, and what is deleted of it, changes nothing about the pages', async () => {
  const list = openList()
  await list.loadMemos()
  list.addOnTop(memo(100), false)
  list.addOnTop(memo(101), false)
  list.remove(memo(100))
  expect(list.total.value).toBe(51)
  // The removal took the offset from 20 to 19, so the next page starts with memo 20 again, and
  // `newTo` drops the repeat.
  for (let page = 0; page < 2; page++) await list.loadMoreMemos()
  expect(idsOf(list)).toEqual([101, ...allIds()])
})

test('a new memo stays on top when the list is read anew, wherever it belongs, until another list begins', async () => {
  const list = openList()
  await list.loadMemos()
  stored.push(memo(100))
  list.addOnTop(memo(100), false)
  const reading = list.loadMemos()
  // Written after the reading has started, so `readAgain` was not asked about it; `loadMemos` has
  // to add it from `keptOnTop`.
  list.addOnTop(memo(101), false)
  await reading
  expect(idsOf(list).slice(0, 3)).toEqual([101, 100, 1])
  deleted = [101]
  await list.loadMemos()
  while (!list.end.value) await list.loadMoreMemos()
  // Memo 100 is also the last result of the query, but it is already shown on top and is not added
  // twice.
  expect(idsOf(list)).toEqual([100, ...allIds().slice(0, -1)])
  // The deletion is undone.
  deleted = []
  await list.loadMemos()
  expect(idsOf(list).slice(0, 3)).toEqual([101, 100, 1])
  await list.loadMemos(() => {})
  expect(idsOf(list)[0]).toBe(1)
})

test('the list goes on after all that was shown is deleted', async () => {
  const list = openList()
  await list.loadMemos()
  list.addOnTop(memo(100), false)
  // These are 21 removals against an offset of 20, which must stop at 0 and not turn negative.
  for (const shown of [...list.memos.value]) {
    list.remove(shown)
    stored = stored.filter(({ id }) => id !== shown.id)
  }
  await list.loadMoreMemos()
  expect(idsOf(list)).toEqual(allIds().slice(0, 20))
})

test('who reads the last memos goes on reading them, however many come on top', async () => {
  const list = openList()
  await list.loadMemos()
  for (let page = 0; page < 2; page++) await list.loadMoreMemos()
  stored.unshift(...Array.from({ length: 30 }, (_, id) => memo(100 + id)))
  // The offset is 50 and the total grew by 30, so 80 memos are read and the oldest stay in the
  // list.
  await list.loadMemos()
  expect(idsOf(list)).toEqual(allIds())
})

test('a memo keeps its place when the service gives it another slug', async () => {
  const list = openList()
  await list.loadMemos()
  list.replace(memo(2, { slug: 'real', fake_slug: 'm2', content: 'new' }))
  expect(list.memos.value[1]).toMatchObject({ slug: 'real', content: 'new' })
})

test('a memo that was moved to another day takes its new place', async () => {
  const list = openList()
  await list.loadMemos()
  const moved = memo(3, { created_at_long: 1 })
  stored = [moved, ...stored.filter(({ id }) => id !== 3)]
  // The changed `created_at_long` makes `replace` start a reading that it does not return, hence
  // the waiting below.
  list.replace(moved)
  await vi.waitFor(() => expect(idsOf(list).slice(0, 4)).toEqual([3, 1, 2, 4]))
})

test('reading anew reaches as far as before; another list begins with its first page', async () => {
  const list = openList()
  await list.loadMemos()
  await list.loadMoreMemos()
  await list.loadMemos()
  expect(idsOf(list)).toHaveLength(40)
  const onBegin = vi.fn()
  // A change of the data may ask for the list once more.
  await Promise.all([list.loadMemos(onBegin), list.loadMemos()])
  expect(idsOf(list)).toHaveLength(20)
  // The second call takes over the pending `onBegin`, and the outdated first one returns before
  // calling it.
  expect(onBegin).toHaveBeenCalledOnce()
})

test('a late answer changes nothing, and a failed one can be asked for again', async () => {
  const answers: ((count: number) => void)[] = []
  const list = useMemoPages({
    // Each call leaves a function in `answers`, in the order of the calls; a count of 0 makes that
    // reading fail.
    read: () =>
      new Promise((resolve, reject) =>
        answers.push((count) =>
          count ? resolve({ total: count, memos: memosUpTo(count) }) : reject(new Error('damaged')),
        ),
      ),
  })
  const first = list.loadMemos()
  const second = list.loadMemos()
  answers[1]!(2)
  await second
  answers[0]!(5)
  await first
  expect(list.memos.value).toHaveLength(2)

  vi.spyOn(console, 'error').mockImplementation(() => {})
  const third = list.loadMemos()
  answers[2]!(0)
  await third
  expect(list.memos.value).toHaveLength(2)
  expect(list.loading.value).toBe(false)
})
