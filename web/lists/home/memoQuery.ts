/** What the memo list asks of the local data, by the filters that the user has chosen. */
import type { MemoListQuery } from '@web/data'
import { useMemoListStore, useRootStore, useSortMemoStore } from '@web/store'

/** Memos without tags have a source of their own in older addresses. */
const NO_TAG_SOURCE = 'noTagMemo'

export function memoQuery(): MemoListQuery {
  const { chosenTag, start_date, end_date, selected_source, type } = useRootStore()
  const { memoFromFilter } = useMemoListStore()
  return {
    tag: chosenTag,
    start_date,
    end_date,
    source: selected_source === NO_TAG_SOURCE ? null : selected_source,
    type,
    last_year_today: type === 'that_year_today' ? type : undefined,
    memo_froms: memoFromFilter && [memoFromFilter],
    sort: useSortMemoStore().sortCondition,
  }
}

/** Only the list of all memos has the pinned ones on top. */
export function isUnfiltered(): boolean {
  const { chosenTag, start_date, end_date, selected_source, type } = useRootStore()
  return ![chosenTag, start_date, end_date, selected_source, type, useMemoListStore().memoFromFilter].some(
    Boolean,
  )
}
