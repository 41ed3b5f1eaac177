import { getMemoUrl } from '@common/pages/memoAddress'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { DataLayer } from '../client'
import { saveLinks } from '../links'
import type { MemoRecord } from '../records'
import type { MemoQuery } from '../search/memoIndex'
import { memo, openDataLayer, openWindows } from '../testing/dataLayer'
import { applyComplexFilters } from './memoFilter'

let layer: DataLayer
beforeEach(() => void (layer = openDataLayer()))

const store = (...memos: MemoRecord[]) => layer.context.database.memos.bulkAdd(memos)
const find = async (query: MemoQuery) => (await layer.DBUtil.getMemos(query)).memos.map(({ slug }) => slug)

const image = { id: 1, name: 'a.png', type: 'image/png' }
const sound = { id: 2, name: 'a.m4a', type: 'recorded' }

test('each condition keeps the memos it names', async () => {
  const noon = (date: string) => new Date(`${date}T12:00:00`).getTime() / 1000
  const today = new Date(layer.context.services.environment.clock.now())
  const lastYear = new Date(today.getFullYear() - 1, today.getMonth(), today.getDate(), 9).getTime() / 1000
  await store(
    memo('<p>#work/plan R&amp;D Budget</p>', { slug: 'plan', created_at_long: noon('2024-02-01') }),
    memo('<p>#a&amp;b <strong>Bud</strong>get https://example.com</p>', {
      slug: 'bold',
      created_at_long: new Date('2024-02-02T23:59:59').getTime() / 1000,
    }),
    memo('<p>明天开会</p><p>讨论 amplifier</p>', {
      slug: 'han',
      source: 'wechat',
      created_at_long: lastYear,
    }),
    memo('<p>Anhang</p>', { slug: 'file', files: [image], memo_from: 'import', created_at_long: 1000 }),
    memo('<p>Ton</p>', { slug: 'sound', files: [sound], created_at_long: 900 }),
    memo('<p>#work Budget</p>', { slug: 'gone', deleted_at_long: 5 }),
  )
  const cases: [MemoQuery, string[]][] = [
    [{}, ['han', 'bold', 'plan', 'file', 'sound']],
    [{ tag: 'work' }, ['plan']],
    [{ tag: 'a&b' }, ['bold']],
    [{ tag: 'a&amp;b' }, ['bold']],
    [{ tag: ['a&b', 'work/plan'] }, ['bold', 'plan']],
    [{ tag: 'wor' }, []],
    [{ search: 'r&d budget' }, ['plan']],
    [{ search: 'BUDGET' }, ['bold', 'plan']],
    [{ search: '开会' }, ['han']],
    // Two paragraphs make no word, and markup is no text.
    [{ search: '会讨' }, []],
    [{ search: '&amp;' }, []],
    [{ search: 'strong' }, []],
    [{ start_date: '2024-02-02', end_date: '2024-02-02' }, ['bold']],
    [{ start_date: '2024-02-02' }, ['han', 'bold', 'plan', 'file', 'sound']],
    [{ source: 'wechat' }, ['han']],
    [{ with_image: true }, ['file']],
    [{ with_record: true }, ['sound']],
    [{ with_image: false, with_record: false, with_video: false }, ['han', 'bold', 'plan']],
    [{ with_tag: false, with_link: false }, ['han', 'file', 'sound']],
    [{ with_link: true }, ['bold']],
    [{ deny_tags: ['a&b'], with_tag: true }, ['plan']],
    [{ contain_tags: ['work'], search: 'budget' }, ['plan']],
    [{ memo_froms: ['IMPORT'] }, ['file']],
    [{ last_year_today: 'that_year_today' }, ['han']],
  ]
  const all = (await layer.DBUtil.getMemos()).memos
  for (const [query, slugs] of cases) {
    expect([query, await find(query)]).toEqual([query, slugs])
    const atHand = applyComplexFilters(all, query, today.getTime())
    expect(atHand.map(({ slug }) => slug)).toEqual(slugs)
  }
})

test('lists read before the index has loaded are the same as after', async () => {
  const memos = Array.from({ length: 120 }, (_, index) => {
    const content = index % 5 ? (index % 7 ? 'plain' : '#often/rare') : '#often'
    // Many share a second, as imported memos do.
    const time = 1_600_000_000 + Math.floor(((index * 37) % 120) / 9)
    return memo(content, { created_at_long: time, local_updated_at_long: time + (index % 4) })
  })
  memos[3]!.deleted_at_long = 7
  await store(...memos)
  const queries = ['Creation', 'Edit'].flatMap((kind) =>
    ['Desc', 'Asc'].flatMap((direction) =>
      [undefined, 'often', 'often/rare', 'none'].flatMap((tag) =>
        [0, 13].map((offset): MemoQuery => {
          const sort = `sorted${kind}${kind === 'Edit' ? 'Timestamps' : 'Times'}${direction}`
          return { sort, offset, limit: 11, ...(tag && { tag }) }
        }),
      ),
    ),
  )
  const ask = () => Promise.all(queries.map((query) => layer.DBUtil.getMemos(query)))
  expect(layer.context.search.isReady).toBe(false)
  const before = await ask()
  await layer.context.search.ensureInitialized()
  expect(await ask()).toEqual(before)
  expect(before[0]).toMatchObject({ total: 119, memos: { length: 11 } })
})

test('the index follows every write at once', async () => {
  await layer.context.search.ensureInitialized()
  const id = (await layer.context.database.memos.add(memo('first', { slug: 'a' }))) as number
  expect(await find({ search: 'first' })).toEqual(['a'])
  await layer.context.database.memos.where({ id }).modify((row) => void (row.content = 'second'))
  expect(await find({ search: 'first' })).toEqual([])
  expect(await find({ search: 'second' })).toEqual(['a'])
  await layer.context.database.memos.clear()
  expect(await find({})).toEqual([])
})

test('a filter that is asked just before a first search is answered too', async () => {
  await store(memo('plan', { slug: 'plan' }))
  // Whoever looked on without a pause would let no timer end this test.
  let looks = 0
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => {
    if (++looks > 100) throw new Error('It looks again and again')
    return looks
  })
  onTestFinished(() => clock.mockRestore())
  const answers = [find({ with_image: true, isPartEnough: true }), find({ search: 'plan' })]
  expect(await Promise.all(answers)).toEqual([[], ['plan']])
})

test('a search finds what another window has just written', async () => {
  const [main, other] = openWindows(2) as [DataLayer, DataLayer]
  await main.DBUtil.getMemos({ search: 'nothing yet' })
  await other.DBUtil.addMemo({ content: '<p>from the quick note</p>' })
  await vi.waitFor(async () =>
    expect(await main.DBUtil.getMemos({ search: 'quick' })).toMatchObject({ total: 1 }),
  )
})

test('cards get the memos at both ends of a link, under old names too', async () => {
  const { database } = layer.context
  const memos = [
    memo('target', { slug: 'new', fake_slug: 'local_1' }),
    memo(`${getMemoUrl('local_1')}${getMemoUrl('gone')}#tea https://example.com`, {
      slug: 'source',
    }),
    memo(getMemoUrl('new'), { slug: 'gone', deleted_at_long: 9 }),
    memo('unsent', { slug: 'local_2' }),
  ]
  await store(...memos)
  await saveLinks(database, memos)
  await database.memo_actions.add({ action: 'edit', slug: 'new', action_date: 1 })
  const page = await layer.DBUtil.getMemos({ sort: 'sortedCreationTimesAsc' })
  const shown = page.memos.map((one) => [
    one.slug,
    one.linked_memos?.map(({ slug }) => slug),
    one.backlinked_memos?.map(({ slug }) => slug),
    one.is_show_cloud,
  ])
  expect(shown).toEqual([
    ['new', [], ['source'], true],
    ['source', ['new', 'gone'], [], false],
    ['local_2', [], [], true],
  ])
  expect(page.memos[0]!.created_at).toMatch(/^2023-11-\d\d \d\d:\d\d:\d\d$/)
})
