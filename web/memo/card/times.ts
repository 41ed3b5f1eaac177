/** The times that a card and its menu show. */
import dayjs from 'dayjs'
import { DAY_MS } from '@common/durations'
import type { MemoRecord } from '@web/data'
import type { MemoCardProps } from './memoCard'

/** The last change of a memo: one made here counts before the service has it. */
export function displayedUpdatedAt(memo: MemoRecord | null | undefined): string | null | undefined {
  if (!memo) return undefined
  const { local_updated_at, local_updated_at_long, updated_at_long } = memo
  const isNewerHere =
    Number.isFinite(local_updated_at_long) &&
    Number.isFinite(updated_at_long) &&
    local_updated_at_long! > updated_at_long!
  return (isNewerHere && local_updated_at) || memo.updated_at || local_updated_at || memo.created_at
}

/** "2025-06-18 09:42:13" without the seconds, which nobody reads. */
export const toMinute = (time: string | null | undefined): string => (time ?? '').slice(0, 16)

export type Translate = (key: string, values?: Record<string, string | number>) => string

/** The time that a card shows in its place, and its line about it. */
export function momentOf(
  memo: MemoRecord,
  { isRecycled, sortCondition }: Pick<MemoCardProps, 'isRecycled' | 'sortCondition'>,
  t: Translate,
): { time: string; text: string } {
  const after = (words: string, time: string | null | undefined) => ({
    time: time ?? '',
    text: words + toMinute(time),
  })
  if (isRecycled) return after(`${t('components.Memo.delete_at')} `, memo.deleted_at)
  if (memo.pin) return after(`${t('components.Memo.pinned')}・`, memo.created_at)
  if (sortCondition?.includes('EditTimes'))
    return after(t('components.Memo.edited'), displayedUpdatedAt(memo))
  return after('', memo.created_at)
}

/** "Today", "12 days ago". */
export function formatMemoAge({ created_at_long }: MemoRecord, now: number, t: Translate): string {
  const n = Math.trunc((now - created_at_long * 1000) / DAY_MS)
  return n > 0
    ? t('components.Memo.relativeTime.daysAgo', { n, count: n })
    : t('components.Memo.relativeTime.today')
}

const DATE_FORMATS = {
  chinese: { thisYear: 'MM-DD HH:mm', earlier: 'YYYY-MM-DD' },
  others: { thisYear: 'MMM DD, HH:mm', earlier: 'MMM DD, YYYY' },
}

/** How long ago a memo was changed, in the fewest words: "09:42", "Yesterday 09:42", "Jun 18, 09:42". */
export function formatMemoRelativeTime(
  time: string | null | undefined,
  now: number,
  t: Translate,
  isChinese: boolean,
): string {
  if (!time) return ''
  const date = dayjs(time)
  const clock = date.format('HH:mm')
  const days = Math.trunc((now - date.valueOf()) / DAY_MS)
  if (days === 0) return clock
  if (days === 1) return t('components.Memo.updatedYesterday', { time: clock })
  if (days > 1 && days < 7) return t('components.Memo.updatedDaysAgo', { days, time: clock })
  const formats = DATE_FORMATS[isChinese ? 'chinese' : 'others']
  return date.format(date.isSame(now, 'year') ? formats.thisYear : formats.earlier)
}
