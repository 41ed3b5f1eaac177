import type { ServerAuth } from '@common/service/answer'
import type { ApiEnvironment } from '../environment'

/** The session as all windows keep it in their shared storage. */
export interface AuthRecord {
  access_token: string
  /** Unix seconds; null when another program renews the token. */
  access_expires_at: number | null
  refresh_token: string
  refresh_expires_at: number | null
  session_id: string
  token_id: string
  api_env: ApiEnvironment
  /** Epoch milliseconds. */
  updated_at: number
}

export interface RecordOptions {
  /** Takes the refresh token of the answer even when the session already has another. */
  replaceRefreshToken?: boolean
  /** For a token that another program renews: it has no expiry here, and no refresh token. */
  ignoreExpiry?: boolean
}

/** Seconds that a token lives when the service doesn't say. */
const DEFAULT_LIFETIME = 1800

/** Unix seconds of a time that the service gave in seconds or milliseconds; null when it gave none. */
function readExpiry(...candidates: unknown[]): number | null {
  const given = candidates.find((value) => value !== undefined && value !== null)
  const time = Number(given)
  if (!Number.isFinite(time) || time <= 0) return null
  return time > 1e12 ? Math.floor(time / 1000) : time
}

/** The record that the tokens of an answer make of the current one. Null when the answer has no token. */
export function buildAuthRecord(
  auth: ServerAuth,
  current: AuthRecord | null,
  { replaceRefreshToken, ignoreExpiry }: RecordOptions,
  { now, environment }: { now: number; environment: ApiEnvironment },
): AuthRecord | null {
  const accessToken = String(auth.access_token ?? '')
  if (!accessToken) return null
  const known = current?.refresh_token ?? ''
  const seconds = Math.floor(now / 1000)
  const lifetime = readExpiry(auth.expires_in)
  const accessExpiry =
    readExpiry(auth.access_expires_at, auth.access_token_expires_at) ??
    (lifetime ? seconds + lifetime : (current?.access_expires_at ?? seconds + DEFAULT_LIFETIME))
  const refreshExpiry =
    readExpiry(auth.refresh_expires_at, auth.refresh_token_expires_at) ?? current?.refresh_expires_at ?? null
  return {
    access_token: accessToken,
    access_expires_at: ignoreExpiry ? null : accessExpiry,
    // Other windows may be using the known one at this moment.
    refresh_token: ignoreExpiry ? '' : known && !replaceRefreshToken ? known : (auth.refresh_token ?? known),
    refresh_expires_at: ignoreExpiry ? null : refreshExpiry,
    session_id: String(auth.session_id ?? current?.session_id ?? ''),
    token_id: String(auth.token_id ?? current?.token_id ?? ''),
    api_env: environment,
    updated_at: now,
  }
}

/**
 * Whether a record arrived later than it was made: the stored one lives longer. It says "stale" of answers
 * that overtook one another, not of a renewal that was asked for with the very token that is stored.
 */
export function isStale(record: AuthRecord, current: AuthRecord | null): boolean {
  if (!current) return false
  const [expiry, currentExpiry] = [record.access_expires_at ?? 0, current.access_expires_at ?? 0]
  if (expiry !== currentExpiry) return expiry < currentExpiry
  return record.access_token !== current.access_token && record.updated_at < current.updated_at
}

/**
 * Whether the token has at most that many seconds left. A token that was already over when it came shows
 * that this device's clock is wrong: then only the service can tell, and it is asked by using the token.
 */
export function isExpiring(record: AuthRecord | null, seconds: number, now: number): boolean {
  if (!record?.access_expires_at) return false
  const left = record.access_expires_at - now / 1000
  const leftWhenStored = record.access_expires_at - record.updated_at / 1000
  return left <= seconds && leftWhenStored > 0
}
