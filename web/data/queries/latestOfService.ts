import { getTz } from '@common/dates'
import type { DataContext } from '../context'
import type { MemoRecord } from '../records'
import { memoFromService } from '../sync/serverRecords'

/** The memos that changed last, as the service has them. They are not stored. Empty when it cannot be asked. */
export async function getLatestUpdatedDesc({ services }: DataContext): Promise<MemoRecord[]> {
  const now = services.environment.clock.now()
  const answer = await services.ApiClient.get(
    '/memo/latest_updated_desc',
    { tz: getTz(now) },
    { silent: true },
  )
  const entries: unknown[] = answer.kind === 'done' && Array.isArray(answer.data) ? answer.data : []
  return entries.flatMap((entry) => memoFromService(entry, now) ?? [])
}
