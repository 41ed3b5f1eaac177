/** Changes of memos that a view shows straight from the service. Nothing is written here. */
import { ServiceCode } from '@common/service/answer'
import { servicePath, type Outcome } from '@web/services'
import type { DataContext } from '../context'
import type { MemoRecord } from '../records'

type Named = Pick<MemoRecord, 'slug'>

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
