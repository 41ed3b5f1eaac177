import { isRecord } from '@common/checks'
import { ApiClient, environment } from '@web/services'

const platformOf = (userAgent: string) =>
  userAgent.includes('Windows NT') ? 'windows' : userAgent.includes('Mac OS X') ? 'macos' : 'all'

/** One item of what the service configures for this user. Empty when there is none, or no answer. */
export async function loadBizConfig(config_key: string): Promise<Record<string, unknown>> {
  const platform = platformOf(environment.userAgent)
  const outcome = await ApiClient.get('/biz/config', { config_key, platform }, { silent: 'failures' })
  const items = outcome.kind === 'done' && Array.isArray(outcome.data) ? outcome.data.filter(isRecord) : []
  const item = items.find((candidate) => candidate.config_key === config_key && !candidate.error)
  return isRecord(item?.config) ? item.config : {}
}
