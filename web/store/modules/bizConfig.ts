/**
 * What the service configures for this user, item by item: the newest versions of the client, trials of new features.
 * The last answer is kept for ten minutes, for a start without the service.
 */
import { defineStore } from 'pinia'
import { reactive, toRefs } from 'vue'
import { isNumber, isRecord, isText } from '@common/checks'
import { ApiClient, authSession, environment } from '@web/services'
import { asJson, storedValue } from '../pageStorage'
import { useRootStore } from '../root'

export interface BizConfigItem {
  configKey: string
  platform: string
  config: Record<string, unknown>
  abtestEnabled: boolean
  abtestKey: string
  groupKey: string
}
interface BizConfigFailure {
  reason: 'request_failed' | 'invalid_item' | 'missing_item'
  message: string
}
type ByKey = Record<string, BizConfigItem>
type FailedByKey = Record<string, BizConfigFailure>

/**
 * The two key lists speak of one request, while byKey holds all items known by then, those of
 * earlier requests included.
 */
export interface BizConfigLoadResult {
  successKeys: string[]
  failedKeys: string[]
  byKey: ByKey
  failedByKey: FailedByKey
}
interface Wish {
  configKeys: readonly string[]
  platform?: string
  /** Without what this device knows from before. */
  force?: boolean
}

const LASTING_MS = 600_000

/**
 * A user agent with "Windows NT" gives "windows", one with "Mac OS X" gives "macos", and one with
 * neither, as on Linux, gives "all".
 */
const platformOf = (userAgent: string) =>
  userAgent.includes('Windows NT') ? 'windows' : userAgent.includes('Mac OS X') ? 'macos' : 'all'

interface Cache {
  byKey: ByKey
  updatedAt: number
}
/**
 * The user's id is part of the key, so accounts on one device don't read each other's items. It is
 * no key of the device, so removeAccountKeys takes it away too.
 */
const cacheOf = (userId: unknown) =>
  storedValue(
    `biz_config_cache_${userId}`,
    asJson(
      (value): value is Cache | null => isRecord(value) && isRecord(value.byKey) && isNumber(value.updatedAt),
      () => null,
    ),
  )

/**
 * Fills each gap with a plain value, so that readers find an empty config or text instead of
 * undefined.
 */
const readItem = (item: Record<string, unknown>, configKey: string): BizConfigItem => ({
  configKey,
  platform: String(item.platform || 'all'),
  config: isRecord(item.config) ? item.config : {},
  abtestEnabled: Boolean(item.abtest_enabled),
  abtestKey: String(item.abtest_key || ''),
  groupKey: String(item.group_key || ''),
})

/**
 * A function, so that the start and each reset get objects of their own.
 */
const beginning = () => ({
  /** "degraded": some items are missing, or come from the last answer. */
  ab_config_status: 'idle' as 'idle' | 'loading' | 'ready' | 'degraded' | 'failed',
  ab_config_by_key: {} as ByKey,
  ab_config_failed_by_key: {} as FailedByKey,
  ab_config_last_updated_at: 0,
  ab_config_last_request: { configKeys: [] as readonly string[], platform: 'all' },
})

export const useBizConfigStore = defineStore('bizConfig', () => {
  const state = reactive(beginning())
  let loading: Promise<BizConfigLoadResult> | undefined

  // Looked up at each use, because the user can change while the store lives.
  const cache = () => cacheOf(useRootStore().me?.id)
  function readCache() {
    const cached = cache().read()
    return cached && Date.now() - cached.updatedAt <= LASTING_MS ? cached : null
  }
  // Answers false and leaves the state alone when nothing is stored or it is too old.
  function takeCache(status: 'ready' | 'degraded'): boolean {
    const cached = readCache()
    if (!cached) return false
    state.ab_config_by_key = cached.byKey
    state.ab_config_last_updated_at = cached.updatedAt
    state.ab_config_status = status
    return true
  }

  async function request(keys: readonly string[], platform: string): Promise<BizConfigLoadResult> {
    state.ab_config_status = 'loading'
    const outcome = await ApiClient.get(
      '/biz/config',
      { config_key: keys.join(), platform },
      { silent: 'failures' },
    )
    if (outcome.kind !== 'done' || !Array.isArray(outcome.data)) {
      // Comes before the result is built, so that byKey below already holds the items taken from
      // the cache.
      if (!takeCache('degraded')) state.ab_config_status = 'failed'
      const message = outcome.message || 'request failed'
      const failedByKey = Object.fromEntries(
        keys.map((key) => [key, { reason: 'request_failed', message } as const]),
      )
      return { successKeys: [], failedKeys: [...keys], byKey: state.ab_config_by_key, failedByKey }
    }

    // Work goes on in copies that begin with what is known, so asking for b keeps a. The state
    // takes them over in one step at the end.
    const byKey = { ...state.ab_config_by_key }
    const failedByKey = { ...state.ab_config_failed_by_key }
    const successKeys: string[] = []
    const failedKeys: string[] = []
    // Leaves byKey as it is: a config that an earlier request brought for this key stays usable.
    function fail(key: string, reason: BizConfigFailure['reason'], message: string) {
      failedByKey[key] = { reason, message }
      failedKeys.push(key)
    }
    for (const item of outcome.data.filter(isRecord)) {
      const key = item.config_key
      // Without a key the item can't be matched to a wish; the key that was asked for is then
      // reported as missing below.
      if (!isText(key) || !key) continue
      if (item.error) {
        fail(key, 'invalid_item', isText(item.error) ? item.error : 'invalid config item')
        continue
      }
      byKey[key] = readItem(item, key)
      delete failedByKey[key]
      successKeys.push(key)
    }
    // Has to follow the loop, since it looks for keys that landed in neither list. Asked for a, b
    // and c, with a good and b refused, it fails c alone.
    for (const key of keys)
      if (![...successKeys, ...failedKeys].includes(key)) fail(key, 'missing_item', 'config not returned')

    const updatedAt = Date.now()
    Object.assign(state, {
      ab_config_by_key: byKey,
      ab_config_failed_by_key: failedByKey,
      ab_config_last_updated_at: updatedAt,
      ab_config_status: failedKeys.length > 0 ? 'degraded' : 'ready',
    })
    // A failed request has returned before this, so it neither replaces the stored answer nor
    // renews its time.
    cache().write({ byKey, updatedAt })
    return { successKeys, failedKeys, byKey, failedByKey }
  }

  return {
    ...toRefs(state),
    /** Never rejects. While one request is on its way, whoever asks gets that one's answer. */
    async loadBizConfig({ configKeys, platform, force }: Wish): Promise<BizConfigLoadResult> {
      // With no key left, or without a session, the answer comes at once and the state stays
      // untouched.
      const keys = configKeys.filter(Boolean)
      if (keys.length === 0 || !authSession.hasSession())
        return { successKeys: [], failedKeys: [], byKey: state.ab_config_by_key, failedByKey: {} }
      const asked = { configKeys: keys, platform: platform || platformOf(environment.userAgent) }
      state.ab_config_last_request = asked
      // Puts the stored items in place before the service has answered. It doesn't replace the
      // request.
      if (!force) takeCache('ready')
      // Cleared once the request has settled, so that the next call asks the service again.
      return (loading ??= request(keys, asked.platform).finally(() => (loading = undefined)))
    },
    $reset: () => void Object.assign(state, beginning()),
  }
})
