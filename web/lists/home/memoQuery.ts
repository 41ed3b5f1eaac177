/** What the memo list asks of the local data, by the filters that the user has chosen. */
import type { MemoListQuery } from '@web/data'
import { useMemoListStore, useRootStore, useSortMemoStore } from '@web/store'

const TYPES: Record<string, MemoListQuery> = {
  notag: { with_tag: false },
  link: { with_link: true },
  image: { with_image: true },
  record: { with_record: true },
  video: { with_video: true },
  that_year_today: { last_year_today: 'that_year_today' },
}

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
    ...(type ? TYPES[type] : undefined),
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
