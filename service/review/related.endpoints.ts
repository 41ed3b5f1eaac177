import { tagsIn } from '@common/memos/tagRule'
import { GoneText } from '@common/service/answer'
import type { ServiceMemo } from '@common/service/records'
import { behindAiSwitch } from '../accounts/aiSwitch'
import { confirm, refuse } from '../http/answers'
import type { AccountCall, Endpoints } from '../http/routes'
import { readDocument, writeDocument } from '../storage/documents'
import { similarMemos, textOf } from '../words'
import { listMemos } from '../memos/memoJson'
import { findMemo } from '../memos/memoStore'
import { memoOfPath } from '../memos/writes'

/**
 * The cloud service compares meanings. Here memos are related when they share words, and rare words count more
 * than common ones: a simple rule that finds the same kind of neighbours.
 */

/** For each memo those that its reader called unrelated. */
type Unrelated = Record<string, string[]>

const unrelatedMemos = ({ backend, session }: AccountCall): Unrelated =>
  readDocument<Unrelated>(backend, session.account, 'unrelated-memos')?.value ?? {}

function relatedMemos(call: AccountCall) {
  const { backend, fields, session } = call
  const memo = memoOfPath(call)
  if (!memo) return refuse(GoneText.memo)
  const similar = similarMemos(backend, memo, {
    withoutSlugs: unrelatedMemos(call)[memo.slug],
    withoutTags: fields.integer('no_same_tag') ? tagsIn(memo.content).map(textOf) : [],
  })
  const similarities = new Map(similar.map(({ memo: { slug }, relevance }) => [slug, relevance]))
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
    ...behindAiSwitch({ 'GET /api/v1/memo/:slug/recommended': relatedMemos }),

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
