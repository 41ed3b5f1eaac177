/** Finds memos by the words that they share with a question or with another memo. Rare words weigh more. */
import { textOf } from '@common/memos/markup'
import { clamp } from '@common/numbers'
import type { Backend } from '../backend'
import type { StoredMemo } from '../memos/memoStore'
import { countLiveMemos, documentFrequencies, memosWithTag, memosWithWord, rarity } from './wordIndex'
import { isCharacter, keywordsOf, wordsOf, wordsOfKeyword } from './words'

export interface RankedMemo {
  memo: StoredMemo
  /** Above 0 and at most 1, in hundredths. */
  relevance: number
}

/** Which of the live memos come into question. */
export interface MemoScope {
  /** Each of these tags, or one below it. Paths as they read: "R&D". */
  tags?: readonly string[]
  withoutTags?: readonly string[]
  withoutSlugs?: readonly string[]
  /** Created from `from` on and before `to`, in Unix seconds. */
  period?: { from: number; to: number }
  limit?: number
}

const USUAL_LIMIT = 20
/** So many of the best are read, to tell those that are about the words from those that merely hold them. */
const READ_CLOSELY = 200
/** A very long text is judged by its beginning. */
const MOST_WORDS = 400
/** The rarest words say which memos come near. Looking up the others would cost most and change little. */
const MOST_LOOKED_UP = 32
const CHARACTER_WEIGHT = 0.5
/** A memo fits a question when it holds this share of the question's heaviest words, and of the best memo's. */
const HEAVIEST_WORDS = 4
const LEAST_FIT = 0.12
const LEAST_SHARE_OF_BEST = 0.35
const LEAST_SIMILARITY = 0.05
const HEADLINE_LENGTH = 60

const sum = (values: Iterable<number>) => [...values].reduce((total, value) => total + value, 0)
const inHundredths = (share: number) => clamp(Math.round(share * 100) / 100, 0.01, 1)

function idsWhere({ database }: Backend, condition: string, values: (number | string)[]): number[] {
  const query = `SELECT json_group_array(id) AS ids FROM memos WHERE ${condition}`
  return JSON.parse(database.get<{ ids: string }>(query, values)!.ids) as number[]
}

function compileScope(backend: Backend, account: number, scope: MemoScope): (id: number) => boolean {
  const { tags = [], withoutTags = [], withoutSlugs = [], period } = scope
  const withTag = (path: string) => memosWithTag(backend, account, path)
  const needed = tags.map((path) => new Set(withTag(path)))
  if (period) {
    const condition = 'account = ? AND deleted_at = 0 AND created_at >= ? AND created_at < ?'
    needed.push(new Set(idsWhere(backend, condition, [account, period.from, period.to])))
  }
  const named = idsWhere(backend, 'account = ? AND slug IN (SELECT value FROM json_each(?))', [
    account,
    JSON.stringify(withoutSlugs),
  ])
  const excluded = new Set([...named, ...withoutTags.flatMap(withTag)])
  return (id) => !excluded.has(id) && needed.every((ids) => ids.has(id))
}

const readMemos = ({ database }: Backend, ids: readonly number[]): StoredMemo[] =>
  database.all<StoredMemo>(
    'SELECT memos.* FROM json_each(?) AS wanted JOIN memos ON memos.id = wanted.value ORDER BY wanted.key',
    JSON.stringify(ids),
  )

/** What a memo is about stands in its first line. */
const headlineOf = (text: string) => text.slice(0, HEADLINE_LENGTH).split('\n', 1)[0]!

/** The memos that hold the most weight, each with its own words and the weight of those it shares. */
function heaviestMemos(backend: Backend, account: number, weights: Map<string, number>, scope: MemoScope) {
  const scores = new Map<number, number>()
  for (const [word, weight] of [...weights].sort((a, b) => b[1] - a[1]).slice(0, MOST_LOOKED_UP))
    for (const id of memosWithWord(backend, account, word)) scores.set(id, (scores.get(id) ?? 0) + weight)
  const isInScope = compileScope(backend, account, scope)
  const best = [...scores]
    .filter(([id]) => isInScope(id))
    .sort((a, b) => b[1] - a[1] || b[0] - a[0])
    .slice(0, Math.max(READ_CLOSELY, scope.limit ?? 0))
    .map(([id]) => id)
  return readMemos(backend, best).map((memo) => {
    const text = textOf(memo.content)
    const words = wordsOf(text)
    const weightIn = (some: Iterable<string>) => sum(Array.from(some, (word) => weights.get(word) ?? 0))
    return { memo, words, shared: weightIn(words), inHeadline: weightIn(wordsOf(headlineOf(text))) }
  })
}

/** The newest memos of a scope. */
export function newestMemos(backend: Backend, account: number, scope: MemoScope = {}): StoredMemo[] {
  const { ids } = backend.database.get<{ ids: string }>(
    `SELECT json_group_array(id) AS ids
     FROM (SELECT id FROM memos WHERE account = ? AND deleted_at = 0 ORDER BY created_at DESC)`,
    account,
  )!
  const inScope = (JSON.parse(ids) as number[]).filter(compileScope(backend, account, scope))
  return readMemos(backend, inScope.slice(0, scope.limit ?? USUAL_LIMIT))
}

/** The memos that fit a question or any plain text, the best first. None where nothing fits. */
export function rankMemos(
  backend: Backend,
  account: number,
  text: string,
  scope: MemoScope = {},
): RankedMemo[] {
  const total = countLiveMemos(backend, account)
  const keywords = keywordsOf(text).slice(0, MOST_WORDS)
  const frequencies = documentFrequencies(backend, account, keywords.flatMap(wordsOfKeyword))
  const weightOf = (word: string) =>
    rarity(frequencies.get(word) ?? 0, total) * (isCharacter(word) ? CHARACTER_WEIGHT : 1)
  const heaviest = Array.from(frequencies.keys(), weightOf).sort((a, b) => b - a)

  // The dictionary cuts names and rare words to pieces. Memos that hold the pieces side by side come first.
  const pairs = [...wordsOf(text)].filter((word) => !frequencies.has(word) && keywords.includes(word[0]!))
  const joined = pairs.filter((pair) => keywords.includes(pair.slice(1)))
  for (const [pair, frequency] of documentFrequencies(backend, account, joined))
    frequencies.set(pair, frequency)

  const known = [...frequencies.keys()].filter((word) => frequencies.get(word))
  const found = heaviestMemos(backend, account, new Map(known.map((word) => [word, weightOf(word)])), scope)
  const best = Math.max(0, ...found.map(({ shared }) => shared))
  const whole = sum(heaviest.slice(0, HEAVIEST_WORDS))
  return found
    .filter(({ shared }) => shared >= Math.max(whole * LEAST_FIT, best * LEAST_SHARE_OF_BEST))
    .sort(
      (a, b) =>
        Math.round((b.shared - a.shared) * 1000) ||
        Math.round((b.inHeadline - a.inHeadline) * 1000) ||
        b.memo.created_at - a.memo.created_at,
    )
    .slice(0, scope.limit ?? USUAL_LIMIT)
    .map(({ memo, shared }) => ({ memo, relevance: inHundredths(shared / Math.max(whole, best)) }))
}

/** The memos that are most like this one, the nearest first. It is not among them itself. */
export function similarMemos(backend: Backend, memo: StoredMemo, scope: MemoScope = {}): RankedMemo[] {
  const { account, content, slug } = memo
  const comparable = (words: Set<string>) => [...words].filter((word) => !isCharacter(word))
  const own = comparable(wordsOf(textOf(content))).slice(0, MOST_WORDS)
  const total = countLiveMemos(backend, account)
  const frequencies = [...documentFrequencies(backend, account, own)]
  const whole = sum(frequencies.map(([, frequency]) => rarity(frequency, total)))
  const weights = new Map(
    frequencies
      .filter(([, frequency]) => frequency > (memo.deleted_at ? 0 : 1))
      .map(([word, frequency]) => [word, rarity(frequency, total)]),
  )
  const others = { ...scope, withoutSlugs: [slug, ...(scope.withoutSlugs ?? [])] }
  return (
    heaviestMemos(backend, account, weights, others)
      // The other's words are taken to weigh what this one's do on average: counting them all would take long.
      .map(({ memo: other, words, shared }) => ({
        other,
        similarity: (shared / whole) * Math.sqrt(own.length / comparable(words).length),
      }))
      .filter(({ similarity }) => similarity >= LEAST_SIMILARITY)
      .sort((a, b) => b.similarity - a.similarity)
      .slice(0, scope.limit ?? USUAL_LIMIT)
      .map(({ other, similarity }) => ({ memo: other, relevance: inHundredths(similarity) }))
  )
}
