/** What a page logged lately, for the feedback form. It holds no text of memos: nobody logs that. */
import { Dexie } from 'dexie'
import { maskSecrets } from '@common/secrets'
import type { DataContext } from './context'
import type { WebLog } from './records'

const MOST_KEPT = 1000
/** Of one entry. Libraries log whole answers at times. */
const MOST_CHARACTERS = 10_000
const ENTRIES_BETWEEN_TRIMS = 50
const MOST_EXPORTED = 300

export async function addWebLog({ database, services }: DataContext, entry: Partial<WebLog>): Promise<void> {
  const now = services.environment.clock.now()
  const id = await database.webLogs.add({
    level: 'error',
    source: 'console',
    meta: '',
    created_at: new Date(now).toISOString(),
    created_at_long: now,
    ...entry,
    message: maskSecrets((entry.message ?? '').slice(0, MOST_CHARACTERS)),
  })
  if (id % ENTRIES_BETWEEN_TRIMS) return
  const surplus = (await database.webLogs.count()) - MOST_KEPT
  if (surplus <= 0) return
  const oldest = await database.webLogs.orderBy('created_at_long').limit(surplus).primaryKeys()
  await database.webLogs.bulkDelete(oldest)
}

/** The newest entries first; the limits are epoch milliseconds and included. */
export const getWebLogs = (
  { database }: DataContext,
  from?: number,
  to?: number,
  limit = MOST_EXPORTED,
): Promise<WebLog[]> =>
  database.webLogs
    .where('created_at_long')
    .between(from ?? Dexie.minKey, to ?? Dexie.maxKey, true, true)
    .reverse()
    .limit(limit)
    .toArray()

/** One line an entry: "[2026-12-26T08:00:00.000Z] [error] [console] What went wrong". */
export async function exportWebLogsAsText(
  context: DataContext,
  from?: number,
  to?: number,
  limit?: number,
): Promise<string> {
  const logs = await getWebLogs(context, from, to, limit)
  return logs
    .map(
      ({ created_at, created_at_long, level, source, message }) =>
        `[${created_at || created_at_long}] [${level}] [${source}] ${message}`,
    )
    .join('\n')
}
