/** Changes of memos that a view shows straight from the service. Nothing is written here. */
import { ServiceCode } from '@common/service/answer'
import { getTz, todayLong } from '@common/dates'
import { servicePath, type Outcome } from '@web/services'
import type { DataContext } from '../context'
import type { FileId, MemoRecord } from '../records'
import { memoFromService } from '../sync/serverRecords'

type Named = Pick<MemoRecord, 'slug'>

/** Answers the service's memo, true when somebody else changed it meanwhile, else false. */
export async function editMemoDirect(
  { services }: DataContext,
  slug: string | null,
  content: string,
  source?: string,
  file_ids: readonly FileId[] = [],
  pin?: number,
  memo_from?: string,
): Promise<MemoRecord | boolean> {
  const now = services.environment.clock.now()
  const answer = await services.ApiClient.callMemoWrite(slug, {
    content,
    local_updated_at: todayLong(now),
    source,
    memo_from,
    file_ids: [...new Set(file_ids)],
    tz: getTz(now),
    pin,
  })
  if (answer.kind === 'refused') return answer.code === ServiceCode.writeConflict
  return (answer.kind === 'done' && memoFromService(answer.data, now)) || false
}

export async function pinMemoDirect({ services }: DataContext, { slug }: Named): Promise<boolean> {
  return (await services.ApiClient.post(servicePath`/memo/${slug}/pin`)).kind === 'done'
}

/** A memo that is gone or not pinned is as it should be. */
const isAsWanted = (answer: Outcome): boolean =>
  answer.kind === 'done' || (answer.kind === 'refused' && answer.code === ServiceCode.refused)

export const unpinMemoDirect = async ({ services }: DataContext, { slug }: Named): Promise<boolean> =>
  isAsWanted(await services.ApiClient.post(servicePath`/memo/${slug}/unpin`, { force: 1 }))

export const deleteMemoDirect = async ({ services }: DataContext, { slug }: Named): Promise<boolean> =>
  isAsWanted(await services.ApiClient.callMemoDelete(slug))
