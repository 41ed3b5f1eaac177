import { isTimeZone } from '@common/timeZone'
import type { Backend } from '../backend'

/** Where the user lives, "America/New_York", as a device last told. Until one has, most likely where this machine is. */
export function timeZoneOf({ database }: Backend, account: number): string {
  const row = database.get<{ time_zone: string | null }>(
    'SELECT time_zone FROM accounts WHERE id = ?',
    account,
  )
  return row?.time_zone ?? new Intl.DateTimeFormat().resolvedOptions().timeZone
}

/** Keeps the zone that a device names, if there is such a zone. */
export function noteTimeZone({ database }: Backend, account: number, zone: string): void {
  if (isTimeZone(zone)) database.run('UPDATE accounts SET time_zone = ? WHERE id = ?', [zone, account])
}
