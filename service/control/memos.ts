import type { Backend } from '../backend'
import { insertMemo } from '../memos/memoStore'
import { changeTime } from '../storage/changeTime'

/** A memo that a test wants stored. Times are Unix seconds or texts with a zone. */
export interface ControlMemo {
  content: string
  created_at?: number | string
  updated_at?: number | string
  deleted_at?: number | string | boolean | null
  pin?: number | boolean
}

/**
 * Writes memos as another client would. The first ones of an account are its past: each counts as last changed
 * when it was written, so that a client does not meet thousands of changes of one second.
 */
export function writeMemos(backend: Backend, account: number, memos: readonly ControlMemo[]): string[] {
  const now = changeTime(backend, 'memos', account)
  const { known } = backend.database.get<{ known: number }>(
    'SELECT EXISTS (SELECT 1 FROM memos WHERE account = ?) AS known',
    account,
  )!
  return backend.database.write(() =>
    memos.map((memo) => {
      const created = momentOf(memo.created_at) ?? backend.now()
      const deleted = memo.deleted_at === true ? now : momentOf(memo.deleted_at)
      return insertMemo(backend, account, {
        content: memo.content,
        created_at: created,
        updated_at:
          momentOf(memo.updated_at) ?? (known ? now : Math.min(Math.max(created, deleted ?? 0), now)),
        deleted_at: deleted ?? 0,
        pin: Number(memo.pin ?? 0),
      })
    }),
  )
}

function momentOf(time: number | string | boolean | null | undefined): number | null {
  if (typeof time === 'number') return time > 0 ? Math.floor(time) : null
  if (typeof time !== 'string' || !time) return null
  const moment = Date.parse(time)
  if (Number.isNaN(moment)) throw new Error(`No time: ${time}`)
  return Math.floor(moment / 1000)
}
