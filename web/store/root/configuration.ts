import { computed } from 'vue'
import { isNumber, isRecord, isText } from '@common/checks'
import { ApiClient } from '@web/services'
import { asJson, storedValue } from '../pageStorage'
import type { RootState } from './state'

/** One configuration item of the service. */
export interface BizConfigItem {
  configKey: string
  platform: string
  config: Record<string, unknown>
  abtestEnabled: boolean
  abtestKey: string
  groupKey: string
}

export interface BizConfigFailure {
  reason: 'request_failed' | 'invalid_item' | 'missing_item'
  message: string
}

/** "degraded": some items are missing, or a kept answer stands in for a failed request. */
export type BizConfigStatus = 'idle' | 'loading' | 'ready' | 'degraded' | 'failed'

export interface BizConfigLoadResult {
  successKeys: string[]
  failedKeys: string[]
  /** All items in force after the call. */
  byKey: Record<string, BizConfigItem>
  failedByKey: Record<string, BizConfigFailure>
}

interface Cache {
  byKey: Record<string, BizConfigItem>
  updatedAt: number
}

/** How long a kept answer may stand in for the service. */
const CACHE_VALID_MS = 10 * 60 * 1000

const isCache = (value: unknown): value is Cache | null =>
  isRecord(value) && isRecord(value.byKey) && isNumber(value.updatedAt)

const cacheOf = (userId: unknown) =>
  storedValue(
    `biz_config_cache_${userId}`,
    asJson(isCache, () => null),
  )

const platformOf = (userAgent: string) =>
  userAgent.includes('Windows NT') ? 'windows' : userAgent.includes('Mac OS X') ? 'macos' : 'all'

const textOr = (value: unknown, missing: string) => (isText(value) && value ? value : missing)

/** What an answer changes: the items it brought, and what is wrong with the others that were asked for. */
export function readConfiguration(answer: readonly unknown[], configKeys: readonly string[]) {
  const byKey: Record<string, BizConfigItem> = {}
  const failedByKey: Record<string, BizConfigFailure> = {}
  for (const item of answer) {
    if (!isRecord(item) || !isText(item.config_key) || !item.config_key) continue
    const configKey = item.config_key
    if (item.error) {
      const message = textOr(item.error, 'invalid config item')
      failedByKey[configKey] = { reason: 'invalid_item', message }
      continue
    }
    byKey[configKey] = {
      configKey,
      platform: textOr(item.platform, 'all'),
      config: isRecord(item.config) ? item.config : {},
      abtestEnabled: Boolean(item.abtest_enabled),
      abtestKey: textOr(item.abtest_key, ''),
      groupKey: textOr(item.group_key, ''),
    }
  }
  for (const key of configKeys)
    if (!(key in byKey) && !(key in failedByKey))
      failedByKey[key] = { reason: 'missing_item', message: 'config not returned' }
  return { byKey, failedByKey }
}

/** What the service configures for this user: switches, texts and trials. */
export function configurationPart(state: RootState) {
  const inFlight = new Map<string, Promise<BizConfigLoadResult>>()

  const apply = (
    byKey: RootState['ab_config_by_key'],
    failedByKey: RootState['ab_config_failed_by_key'],
    updatedAt: number,
    status: BizConfigStatus,
  ) => {
    state.ab_config_by_key = byKey
    state.ab_config_failed_by_key = failedByKey
    state.ab_config_last_updated_at = updatedAt
    state.ab_config_status = status
  }

  async function request(configKeys: string[], platform: string, cache: Cache | null) {
    const userId = state.me?.id
    state.ab_config_status = 'loading'
    const outcome = await ApiClient.get<unknown>(
      '/biz/config',
      { config_key: configKeys.join(','), platform },
      { silent: 'failures' },
    )
    if (outcome.kind !== 'done' || !Array.isArray(outcome.data)) {
      if (cache) apply(cache.byKey, state.ab_config_failed_by_key, cache.updatedAt, 'degraded')
      else state.ab_config_status = 'failed'
      const failure: BizConfigFailure = {
        reason: 'request_failed',
        message: outcome.message || 'request failed',
      }
      return {
        successKeys: [],
        failedKeys: configKeys,
        byKey: state.ab_config_by_key,
        failedByKey: Object.fromEntries(configKeys.map((key) => [key, failure])),
      }
    }

    const news = readConfiguration(outcome.data, configKeys)
    const successKeys = Object.keys(news.byKey)
    const failedKeys = Object.keys(news.failedByKey)
    const byKey = { ...state.ab_config_by_key, ...news.byKey }
    const failures = Object.entries({ ...state.ab_config_failed_by_key, ...news.failedByKey })
    const failedByKey = Object.fromEntries(failures.filter(([key]) => !(key in news.byKey)))
    const now = Date.now()
    apply(byKey, failedByKey, now, failedKeys.length > 0 ? 'degraded' : 'ready')
    cacheOf(userId).write({ byKey, updatedAt: now })
    return { successKeys, failedKeys, byKey, failedByKey }
  }

  return {
    bizConfigStatus: computed(() => state.ab_config_status),
    bizConfigFailedByKey: computed(() => state.ab_config_failed_by_key),
    bizConfigItem: (key: string): BizConfigItem | null => state.ab_config_by_key[key] ?? null,
    bizConfig: (key: string, fallback: Record<string, unknown> = {}) =>
      state.ab_config_by_key[key]?.config ?? fallback,

    /** Asks the service for items. A kept answer fills in at once and does not replace the request. */
    async loadBizConfig(options: { configKeys: readonly string[]; platform?: string; force?: boolean }) {
      const configKeys = options.configKeys.filter(Boolean)
      if (!state.me?.access_token || configKeys.length === 0)
        return { successKeys: [], failedKeys: [], byKey: state.ab_config_by_key, failedByKey: {} }

      const platform = options.platform || platformOf(navigator.userAgent)
      const kept = cacheOf(state.me.id).read()
      const cache = kept && Date.now() - kept.updatedAt <= CACHE_VALID_MS ? kept : null
      if (cache && !options.force) apply(cache.byKey, state.ab_config_failed_by_key, cache.updatedAt, 'ready')

      const name = `${platform} ${configKeys.join()}`
      const running = inFlight.get(name)
      if (running) return running
      const started = request(configKeys, platform, cache).finally(() => inFlight.delete(name))
      inFlight.set(name, started)
      return started
    },
  }
}
