import { tagsIn } from '@common/memos/tagRule'
import { GoneText } from '@common/service/answer'
import type { ServiceMemo } from '@common/service/records'
import { confirm, refuse } from '../http/answers'
import type { AccountCall, Endpoints } from '../http/routes'
import { readDocument, writeDocument } from '../storage/documents'
import { listMemos } from './memoJson'
import { findMemo, type StoredMemo } from './memoStore'
import { memoOfPath } from './writes'

/**
 * The cloud service compares meanings. Here memos are related when they share words, and rare words count more
 * than common ones: a simple rule that finds the same kind of neighbours.
 */

const SHOWN = 20
/** The newest ones, so that an answer never takes long. */
const COMPARED = 5000
const LEAST_SIMILARITY = 0.05

/** Words of letters, and each pair of neighbouring Chinese characters. */
export function wordsOf(html: string): Set<string> {
  const text = html.replace(/<[^>]*>|&[a-z]+;|https?:\/\/\S+/g, ' ').toLowerCase()
  const words = new Set(text.match(/[\p{L}\p{N}]{3,}/gu)?.filter((word) => !/\p{Script=Han}/u.test(word)))
  for (const run of text.match(/\p{Script=Han}{2,}/gu) ?? [])
    for (let start = 0; start < run.length - 1; start++) words.add(run.slice(start, start + 2))
  return words
}

export function rankByWords(
  text: string,
  others: readonly string[],
): { index: number; similarity: number }[] {
  const wanted = wordsOf(text)
  const candidates = others.map(wordsOf)
  const uses = new Map<string, number>()
  for (const words of candidates) for (const word of words) uses.set(word, (uses.get(word) ?? 0) + 1)
  const weight = (word: string) => Math.log(1 + others.length / (uses.get(word) ?? 1))
  const sum = (words: Iterable<string>) =>
    Array.from(words, weight).reduce((total, value) => total + value, 0)
  const whole = sum(wanted)
  return candidates
    .map((words, index) => {
      const shared = sum([...words].filter((word) => wanted.has(word)))
      return { index, similarity: shared && shared / Math.sqrt(whole * sum(words)) }
    })
    .filter(({ similarity }) => similarity >= LEAST_SIMILARITY)
    .sort((a, b) => b.similarity - a.similarity)
}

/** For each memo those that its reader called unrelated. */
type Unrelated = Record<string, string[]>

const unrelatedMemos = ({ backend, session }: AccountCall): Unrelated =>
  readDocument<Unrelated>(backend, session.account, 'unrelated-memos')?.value ?? {}

function relatedMemos(call: AccountCall) {
  const { backend, fields, session } = call
  const memo = memoOfPath(call)
  if (!memo) return refuse(GoneText.memo)
  const ownTags = new Set(tagsIn(memo.content))
  const hidden = new Set([memo.slug, ...(unrelatedMemos(call)[memo.slug] ?? [])])
  const candidates = backend.database
    .all<StoredMemo>(
      'SELECT * FROM memos WHERE account = ? AND deleted_at = 0 ORDER BY updated_at DESC LIMIT ?',
      [session.account, COMPARED],
    )
    .filter(({ slug }) => !hidden.has(slug))
    .filter(
      ({ content }) => !fields.integer('no_same_tag') || !tagsIn(content).some((tag) => ownTags.has(tag)),
    )
  const contents = candidates.map(({ content }) => content)
  const similarities = new Map(
    rankByWords(memo.content, contents)
      .slice(0, SHOWN)
      .map(({ index, similarity }) => [candidates[index]!.slug, Math.round(similarity * 100) / 100]),
  )
  const memos = listMemos(
    backend,
    session.utc_offset,
    'WHERE account = ?2 AND slug IN (SELECT value FROM json_each(?3))',
    [session.account, JSON.stringify([...similarities.keys()])],
  )
  const list = memos
    .map((related: ServiceMemo) => ({ memo: related, similarity: similarities.get(related.slug)! }))
    .sort((a, b) => b.similarity - a.similarity)
  return confirm('Simulated: compared by words', list)
}

export const relatedMemoEndpoints: Endpoints = {
  account: {
    'GET /api/v1/memo/:slug/recommended': relatedMemos,

    'POST /api/v1/memo/recommend_ignore': (call) => {
      const { backend, fields, session } = call
      const [target, slug] = [fields.text('recommend_target'), fields.text('memo_slug')]
      if (!findMemo(backend, session.account, target)) return refuse(GoneText.memo)
      const unrelated = unrelatedMemos(call)
      const others = (unrelated[target] ?? []).filter((known) => known !== slug)
      const next = fields.text('action') === 'add' ? [...others, slug] : others
      writeDocument(backend, session.account, 'unrelated-memos', { ...unrelated, [target]: next })
      return null
    },

    // Nobody has to apply for what runs on their own machine.
    'GET /api/v1/user_zivo/mine': () => ({ status: 0 }),
    'POST /api/v1/user_zivo/apply': () => ({ status: 0 }),
  },
}
