import { isRecord, isText, parseJson } from '@common/checks'
import type { ClientEnvironment, PageState, TextStorage } from '../environment'
import type { AuthRecord } from './authRecord'

const AUTH_KEY = 'kovra_auth'
const GENERATION_KEY = 'kovra_auth_gen'

/** What a session leaves in the storage, besides its record. */
export const SESSION_KEYS = {
  exchange: 'kovra_auth_exchange',
  refreshLock: 'kovra_auth_refresh_lock',
  backoff: 'kovra_auth_backoff',
  registration: 'kovra_register_request',
  /** There once the service has shown that it is the one which opened the session. */
  proof: 'kovra_auth_proof',
} as const

/** Tokens of the service's older form, which had no refresh token, hold this sign. */
export const isLegacyToken = (token: string) => token.includes('|')

/** The tokens as they are stored, whichever environment they are for. Empty where there are none. */
export function storedTokens(storage: Pick<TextStorage, 'getItem'>) {
  const record = parseJson(storage.getItem(AUTH_KEY))
  const textOf = (value: unknown) => (isText(value) ? value : '')
  const { access_token, refresh_token } = isRecord(record) ? record : {}
  return { accessToken: textOf(access_token), refreshToken: textOf(refresh_token) }
}

/** The part of the session that all windows share. Nothing of it is kept in memory. */
export function createAuthStorage(
  { storage, log }: Pick<ClientEnvironment, 'storage' | 'log'>,
  page: PageState,
) {
  // A full storage is no reason to fail: the session that is stored stays as it is.
  function write(key: string, value: string): void {
    try {
      storage.setItem(key, value)
    } catch (error) {
      log.warn('[auth] storage refused', key, error)
    }
  }

  /** Null when there is none, or when it is damaged. */
  function readJson<Value>(key: string): Value | null {
    const value = parseJson(storage.getItem(key))
    return isRecord(value) ? (value as Value) : null
  }

  function readAuth(): AuthRecord | null {
    const record = readJson<AuthRecord>(AUTH_KEY)
    if (!record?.access_token) return null
    return record.api_env && record.api_env !== page.apiEnvironment() ? null : record
  }

  return {
    readJson,
    readAuth,
    writeJson: (key: string, value: object) => write(key, JSON.stringify(value)),
    remove: (key: string) => storage.removeItem(key),
    writeAuth: (record: AuthRecord) => write(AUTH_KEY, JSON.stringify(record)),

    getAccessToken(): string {
      const record = readAuth()
      if (record) return record.access_token
      if (storage.getItem(AUTH_KEY) !== null) return ''
      // The user record mirrors every token, so after a sign-out it may still hold the last one.
      const legacy = readJson<{ access_token?: string }>('me')?.access_token ?? ''
      return isLegacyToken(legacy) ? legacy : ''
    },

    getGeneration(): number {
      const generation = Number(storage.getItem(GENERATION_KEY))
      return generation > 0 && Number.isFinite(generation) ? generation : 0
    },

    /** Removes the session and makes all that was asked under it void. */
    clear(): void {
      write(GENERATION_KEY, String(this.getGeneration() + 1))
      for (const key of [AUTH_KEY, ...Object.values(SESSION_KEYS)]) storage.removeItem(key)
    },

    /** Runs when another window changed or removed the session. */
    onOtherWindowChange: (listener: () => void) =>
      storage.onOtherWindowChange((key) => (key === AUTH_KEY || key === null) && listener()),
  }
}

export type AuthStorage = ReturnType<typeof createAuthStorage>
