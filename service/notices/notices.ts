import { timeZoneOf } from '../accounts/timeZone'
import type { Backend } from '../backend'
import { zoneClock } from '../time'

interface NoticeRow {
  id: number
  content: string
  created_at: number
  is_read: number
}

/** `content` is markup. */
export function addNotice({ database, now }: Backend, account: number, content: string): number {
  const values = [account, content, now()]
  return database.run('INSERT INTO notices (account, content, created_at) VALUES (?, ?, ?)', values).id
}

/** The newest first. */
export function listNotices(backend: Backend, account: number) {
  const clock = zoneClock(timeZoneOf(backend, account))
  return backend.database
    .all<NoticeRow>('SELECT * FROM notices WHERE account = ? ORDER BY id DESC', account)
    .map(({ id, content, created_at, is_read }) => ({
      id,
      content,
      created_at: clock.textOf(created_at),
      readed: is_read === 1,
    }))
}
