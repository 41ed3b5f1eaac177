import { isRecord } from '@common/checks'
import { getTz } from '@common/dates'
import { DBUtil, isLive, type MemoRecord, memoFromService } from '@web/data'
import { ApiClient, environment, servicePath } from '@web/services'

export interface RecommendedMemo {
  memo: MemoRecord
  /** From 0 to 1. */
  similarity: number
}

/**
 * The memos that the service finds related to one; null when it gave no answer, which the caller says. What this
 * device has of a memo wins: it may have been edited or deleted since the last sync.
 */
export async function fetchRelatedMemos(
  slug: string,
  hidesSameTag = false,
): Promise<RecommendedMemo[] | null> {
  const now = environment.clock.now()
  const outcome = await ApiClient.get(
    servicePath`/memo/${slug}/recommended`,
    {
      // A stored "type" chooses another way of finding them.
      type: environment.storage.getItem('type') ?? 1,
      no_same_tag: hidesSameTag ? 1 : 0,
      tz: getTz(now),
    },
    { silent: 'failures' },
  )
  if (outcome.kind !== 'done') return null
  const found = (Array.isArray(outcome.data) ? outcome.data : []).filter(isRecord).flatMap((entry) => {
    const memo = memoFromService(entry.memo, now)
    return memo ? [{ memo, similarity: Number(entry.similarity) || 0 }] : []
  })
  const stored = await DBUtil.bringMemos(found.map(({ memo }) => memo))
  return found
    .map(({ memo, similarity }) => ({
      memo: stored.find((own) => own.slug === memo.slug) ?? memo,
      similarity,
    }))
    .filter(({ memo }) => isLive(memo))
}
