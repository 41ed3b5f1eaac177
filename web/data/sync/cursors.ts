/** How far the changes of the service have been read. Kept in the database, together with what was read. */
import type { DataContext } from '../context'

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

/** Where the next pull begins. */
export function rewound({ services }: DataContext, reached: Cursor): Cursor {
  const { pullOverlapSeconds } = services.environment.configuration
  return pullOverlapSeconds ? { time: Math.max(reached.time - pullOverlapSeconds, 0), last: null } : reached
}

export const MEMO_CURSOR = 'memo-cursor'
export const TAG_CURSOR = 'tag-cursor'

/** Unix seconds of the last change of a memo that was read, as text; "0" before the first. */
export const getLastSyncTime = async (context: DataContext): Promise<string> =>
  String((await readCursor(context, MEMO_CURSOR)).time)

/** False while the service may have memos that were never here. */
export const hasFirstLoadEnded = async (context: DataContext): Promise<boolean> =>
  !(await readCursor(context, MEMO_CURSOR)).isFirstLoad
