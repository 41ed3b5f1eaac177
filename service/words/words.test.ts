/*
 * Checks how memos are indexed, searched, related, shortened and quoted. Each test gets a fresh
 * database with two empty accounts, writes memos through the memo store and asks as account 1. The
 * later tests need no database: they compare plain texts, or feed very long ones to the readers of
 * markup and tags.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { textOf } from '@common/memos/markup'
import { tagsIn } from '@common/memos/tagRule'
import { getMemoUrl } from '@common/pages/memoAddress'
import type { Backend } from '../backend'
import { deleteMemo, findMemo, insertMemo, updateMemo } from '../memos/memoStore'
import { memoSchema } from '../memos/schema'
import { Database } from '../storage/database'
import { upgradeSchema } from '../storage/upgrade'
import { documentFrequencies, keywordsOf, newestMemos, rankMemos, similarMemos, type MemoScope } from '.'
import { quoteOf } from './quote'
import { shorten } from './shorten'
import { wordSchema } from './schema'

let backend: Backend

beforeEach(() => {
  const database = new Database(null, [wordSchema, memoSchema])
  const randomBytes = (size: number) => crypto.getRandomValues(new Uint8Array(size))
  // The clock stands still at 1000, so no result depends on when the tests run. The cast is needed
  // because only these three members exist: code that reads another one gets undefined.
  backend = { database, now: () => 1000, randomBytes } as unknown as Backend
  for (const id of [1, 2])
    database.run(
      `INSERT INTO accounts (id, email, password, name, slug, language, created_at) VALUES (?1, ?1, '', '', ?1, 'en', 1)`,
      id,
    )
})
afterEach(() => backend.database.close())

/**
 * Reads the memo back after inserting it, so a test holds the row as it is stored, with its slug.
 */
const write = (content: string, created_at = 1, account = 1) =>
  findMemo(backend, account, insertMemo(backend, account, { content, created_at, updated_at: 1 }))!
const ask = (question: string, scope?: MemoScope) =>
  rankMemos(backend, 1, question, scope).map(({ memo }) => memo.content)

const MEMOS = [
  'Hiked to the lighthouse with Ana',
  'The weather in the park',
  'A walk in the park, then coffee',
  '猫的名字是豆豆',
  '今天去公园散步',
  '散步时想到的新产品',
  '<p>R&amp;D bud<strong>get</strong></p>',
]

// The numbers are places in `MEMOS`, in the order expected. "hiking" finds "Hiked" because both
// are indexed as "hik". The question about 散步 and 产品 puts memo 5, which holds both, before memo 4,
// which holds only the first. "budget" is found although a tag parts it, while "amp" and "strong"
// are markup and not words.
test.each([
  ['When did I go hiking?', [0]],
  ['coffee in the park', [2, 1]],
  ['我的猫叫什么？', [3]],
  ['豆豆是谁', [3]],
  ['散步的时候有哪些产品想法', [5, 4]],
  ['budget', [6]],
  ['amp strong', []],
  ['What is it about?', []],
  ['量子纠缠是什么', []],
  ['" OR * NEAR(', []],
])('"%s" finds what fits it, the best first', (question, places) => {
  MEMOS.forEach((content) => write(content))
  // Belongs to account 2 and holds words that are asked for above. It would turn up, most plainly
  // for 量子纠缠, if terms didn't begin with their account.
  write('hiking coffee 猫 量子纠缠', 1, 2)
  expect(ask(question)).toEqual(places.map((place) => MEMOS[place]))
})

test('of memos that hold the same words, those come first that begin with them, then the newest', () => {
  // The recipe is the oldest and longest of the three, so only "soup" in its first line can bring
  // it to the front.
  const recipe = write(
    '<p>Tomato soup</p><p>Cut two onions, roast the tomatoes, and stir for an hour.</p>',
    1,
  )
  const [early, late] = [
    write('<p>Ill today</p><p>had soup</p>', 2),
    write('<p>Rain</p><p>soup again</p>', 3),
  ]
  expect(ask('What did I write about soup?')).toEqual([recipe, late, early].map(({ content }) => content))
})

test('keywords are words that can be shown', () => {
  // Keywords stay as they were written: "hiking" is expected here, where the index would hold
  // "hik".
  expect(keywordsOf("What's my plan for hiking? 我为什么喜欢散步")).toEqual([
    'plan',
    'hiking',
    '喜欢',
    '散步',
  ])
})

test('tags and a period narrow what is found', () => {
  const [old, recent, other] = [
    write('tea #R&amp;D/x', 10),
    write('tea #r&amp;d', 20),
    write('tea #home', 30),
  ]
  // The tag takes in "R&D/x" below it and "r&d" in small letters. The period then drops the memo
  // from 10, and the tag the one from 30.
  expect(ask('tea', { tags: ['R&D'], period: { from: 15, to: 40 } })).toEqual([recent.content])
  expect(ask('tea', { withoutTags: ['R&D'] })).toEqual([other.content])
  expect(newestMemos(backend, 1, { tags: ['r&d'] })).toEqual([recent, old])
})

test('the index follows edits, deletions, restorings and the end of an account', () => {
  const memo = write('apple')
  // Rereads the row before each step, since the one from the step before no longer tells the
  // content or whether the memo is deleted.
  const now = () => findMemo(backend, 1, memo.slug)!
  // These are stems, as the index has them: "apple" loses its last letter, "pear" stays whole.
  const counts = () => [...documentFrequencies(backend, 1, ['appl', 'pear']).values()]
  expect(counts()).toEqual([1, 0])
  updateMemo(backend, now(), { content: 'pear' })
  expect(counts()).toEqual([0, 1])
  deleteMemo(backend, now())
  // An edit of a deleted memo must not bring it back into the index. Its new words count only once
  // `deleted_at` is 0 again.
  updateMemo(backend, now(), { content: 'pear apple' })
  expect(counts()).toEqual([0, 0])
  updateMemo(backend, now(), { deleted_at: 0 })
  expect(counts()).toEqual([1, 1])
  backend.database.run('DELETE FROM accounts WHERE id = 1')
  expect(counts()).toEqual([0, 0])
})

test('memos from before the index are found', () => {
  write('apple')
  // Empties the index and forgets that it was filled, but not that its tables were made. The
  // upgrade below therefore runs the filling step alone.
  backend.database.execute(
    `DELETE FROM memo_words; DELETE FROM schema_steps WHERE name = 'words/stored-memos'`,
  )
  expect(ask('apple')).toEqual([])
  upgradeSchema(backend.database, [wordSchema, memoSchema])
  expect(ask('apple')).toEqual(['apple'])
})

test('memos are related by the words that few others share', () => {
  MEMOS.forEach((content) => write(content))
  const related = (content: string) => similarMemos(backend, write(content)).map(({ memo }) => memo.content)
  // Memo 5 shares the most words. Memo 3 shares 名字, which no other of `MEMOS` has, and so comes
  // before memo 4, whose 散步 also stands in memo 5.
  expect(related('昨天散步，想到产品的名字')).toEqual([MEMOS[5], MEMOS[3], MEMOS[4]])
  expect(related('the long walk')).toEqual([MEMOS[2]])
  expect(related('')).toEqual([])
})

// Cut at 14, the second text ends in ", a" with the "s" of "as" still to come, so the broken word
// goes along with its comma. At 11 a blank follows, and "plants" stays. A word without a blank
// before it is cut anywhere. An emoji counts as one character.
test.each([
  ['too much  care', 13, 'too much care'],
  ['with plants, as with people', 14, 'with plants…'],
  ['with plants as with people', 11, 'with plants…'],
  ['unpronounceable', 5, 'unpro…'],
  ['阳台上的 mint 长高了🌱🌱', 14, '阳台上的 mint 长高了🌱…'],
])('"%s" is shortened between words', (text, length, short) => expect(shorten(text, length)).toBe(short))

const MEMO = getMemoUrl('m_1')
// An address is kept whole or left out. Cutting the last text at 18 characters would leave little
// more than the host, which leads elsewhere.
test.each([
  ['2*3 and #a_b', 20, '2\\*3 and \\#a\\_b'],
  ['见https://a.example/x_y_z?a=1&b=2。好', 20, '见<https://a.example/x_y_z?a=1&b=2>。好'],
  [`like ${MEMO}, and more`, 30, `like [MEMO](${MEMO}), and more`],
  [`like what stands in ${MEMO}`, 22, 'like what stands in…'],
  ['https://a.example/a-very-long-address and more text', 18, '<https://a.example/a-very-long-address> and…'],
])('%j is quoted so that its links lead where they did', (text, length, quote) =>
  expect(quoteOf(text, length)).toBe(quote),
)

test('markup that never closes and a tag without end hold nobody up', () => {
  // A pattern that looks for the end anew from each sign would need time by the square of the
  // length, and the test would run out of time. What never closes counts as text, hence the full
  // length.
  for (const sign of ['<', '<br', '<a href="', '<!--'])
    expect(textOf(sign.repeat(200_000))).toHaveLength(sign.length * 200_000)
  expect(tagsIn('<strong '.repeat(200_000) + '#a')).toEqual(['a'])
  for (const start of ['#', '#/'])
    expect(tagsIn(start + 'a/'.repeat(100_000)).join('').length).toBeLessThan(20_000)
})
