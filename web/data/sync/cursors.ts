/** How far the changes of the service have been read. Kept in the database, together with what was read. */
import type { DataContext } from '../context'

/**
 * Every pull begins this many seconds before the place that the last one reached. The service counts in
 * seconds: within one, a memo can change after we have read past it.
 */
const OVERLAP_SECONDS = 10

export interface Cursor {
  /** Unix seconds of the last change read. */
  time: number
  /** Tells apart changes of one second. */
  last: string | number | null
  /** The first load has not reached its end yet. */
  isFirstLoad?: boolean
}

const START: Cursor = { time: 0, last: null, isFirstLoad: true }

export async function readCursor({ database }: DataContext, key: string): Promise<Cursor> {
  return ((await database.notes.get(key))?.value as Cursor | undefined) ?? START
}

export const rewound = ({ time }: Cursor): Cursor => ({
  time: Math.max(time - OVERLAP_SECONDS, 0),
  last: null,
})

export const MEMO_CURSOR = 'memo-cursor'
export const TAG_CURSOR = 'tag-cursor'

/** Unix seconds of the last change of a memo that was read, as text; "0" before the first. */
export const getLastSyncTime = async (context: DataContext): Promise<string> =>
  String((await readCursor(context, MEMO_CURSOR)).time)

/** False while the service may have memos that were never here. */
export const hasFirstLoadEnded = async (context: DataContext): Promise<boolean> =>
  !(await readCursor(context, MEMO_CURSOR)).isFirstLoad
