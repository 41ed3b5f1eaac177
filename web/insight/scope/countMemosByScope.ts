import { currentDay } from '@common/dates'
import { filterOfScope, type InsightScope } from '@common/insight/scope'
import { DBUtil } from '@web/data'

/** How many live memos of this device lie in a scope; 0 when that can't be read. */
export async function countMemosByScope(scope?: Partial<InsightScope>): Promise<number> {
  try {
    const filter = filterOfScope(scope, currentDay(Date.now()))
    return (await DBUtil.getMemos({ ...filter, limit: 1, skipPrepare: true })).total
  } catch (error) {
    console.error('[countMemosByScope]', error)
    return 0
  }
}

/** The zone in which the count reckons its days. */
export const userTimeZone = (): string =>
  new Intl.DateTimeFormat().resolvedOptions().timeZone || 'Asia/Shanghai'
