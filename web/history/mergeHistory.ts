/** Makes one list of the service's versions of a memo and the states that this device saved. */
import dayjs from 'dayjs'
import { isRecord, isText } from '@common/checks'
import { formatDateStringToSeconds, today } from '@common/dates'
import { withoutMarkup } from '@common/memos/markup'
import type { MemoFile, MemoHistoryEntry } from '@web/data'

export interface MemoVersionEntry {
  /** Its own within the list. */
  id: string
  /** HTML */
  old_value: string
  /** Epoch milliseconds. */
  timestamp: number
  isNet: boolean
  /** With it the service brings the version back, attachments and all. */
  revision_id?: number | string
  /** 1: the text changed, 2: the attachments, 3: both. */
  change_mask?: number
  has_file_snapshot?: boolean
  files?: MemoFile[]
}

const MINUTE_MS = 60_000

export function versionsFromService(versions: readonly unknown[], now: number): MemoVersionEntry[] {
  return versions.filter(isRecord).flatMap((version, place) => {
    const { old_value, snapshot_at, created_at2, files } = version
    const time = snapshot_at || created_at2
    if (!isText(old_value) || !isText(time)) return []
    const timestamp = formatDateStringToSeconds(time, now) * 1000
    const listed = Array.isArray(files) ? (files as MemoFile[]) : []
    const sorted = listed.toSorted((a, b) => (a.index ?? 0) - (b.index ?? 0))
    return [{ ...version, id: `net-${place}`, old_value, timestamp, isNet: true, files: sorted }]
  })
}

const newestFirst = (a: { timestamp: number }, b: { timestamp: number }) => b.timestamp - a.timestamp

/**
 * One entry a minute: the service's newest, or else this device's. A text that was replaced as a whole may exist
 * nowhere else, so it has a row of its own unless another row holds the same.
 */
export function mergeHistory(
  versions: readonly MemoVersionEntry[],
  states: readonly MemoHistoryEntry[],
): MemoVersionEntry[] {
  const entriesOf = (areReplaced: boolean) =>
    states
      .filter(({ isReplaced }) => !!isReplaced === areReplaced)
      .toSorted(newestFirst)
      .map(({ id, content, timestamp }) => ({
        id: `local-${id}`,
        old_value: content,
        timestamp,
        isNet: false,
      }))

  const byMinute = new Map<number, MemoVersionEntry>()
  for (const entry of [...versions.toSorted(newestFirst), ...entriesOf(false)]) {
    const minute = Math.floor(entry.timestamp / MINUTE_MS)
    if (!byMinute.has(minute)) byMinute.set(minute, entry)
  }
  const shown = [...byMinute.values()]
  for (const entry of entriesOf(true))
    if (!shown.some(({ old_value }) => old_value === entry.old_value)) shown.push(entry)
  return shown.sort(newestFirst)
}

type Translate = (key: string, values: Record<string, string | number>) => string

export const fullTime = (timestamp: number): string => today(timestamp)

export function formatTime(timestamp: number, now: number, t: Translate): string {
  const days = dayjs(now).startOf('day').diff(dayjs(timestamp).startOf('day'), 'day')
  if (days < 0 || days >= 7) return fullTime(timestamp)
  const key = ['today', 'yesterday'][days] ?? 'daysAgo'
  return t(`components.history.${key}`, { days, time: dayjs(timestamp).format('HH:mm:ss') })
}

export function getChangeLabel(
  { revision_id, change_mask = 0, old_value }: MemoVersionEntry,
  t: Translate,
): string {
  const key = revision_id ? ['', 'changeContent', 'changeFiles', 'changeAll'][change_mask] : 'localDraft'
  return t(`components.history.${key || 'length'}`, { count: withoutMarkup(old_value).length })
}
