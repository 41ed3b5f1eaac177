import { DAY_SECONDS } from '@common/durations'
import type { ServerAuth } from '@common/service/answer'
import type { Backend } from '../backend'
import type { ServiceRequest } from '../http/exchange'
import { randomText } from '../random'
import { offsetOfTz } from '../time'
import { tokenDigest } from './digest'
import { noteTimeZone } from './timeZone'

/**
 * A session is one signed-in device. Its refresh token lives long and never changes: the client keeps the first
 * one it got. Access tokens live short, and an older one stays good until its end, since other windows of the
 * device may still be sending it. Only digests are stored.
 */
export interface Session {
  id: number
  account: number
  device_id: string
  device_model: string
  platform: string
  /** Minutes east of UTC, as the device last told. */
  utc_offset: number
  created_at: number
  refresh_expires_at: number
  /** The account's language. */
  language: string
}

const ACCESS_SECONDS = 30 * 60
const REFRESH_SECONDS = 90 * DAY_SECONDS

export interface Device {
  id: string
  model: string
  platform: string
}

export function deviceOf({ headers }: ServiceRequest): Device {
  const model = headers['device-model'] ?? ''
  // Clients have no name for Linux, and nobody would recognise "Other" among their devices.
  const isLinux = model === 'Other' && headers['user-agent']?.includes('Linux')
  return {
    id: headers['device-id'] ?? '',
    model: isLinux ? 'Linux' : model,
    platform: headers.platform ?? '',
  }
}

/** Signs a device in. A refresh token is only given for a session that can be opened again with the same one. */
export function openSession(
  backend: Backend,
  account: number,
  device: Device,
  refreshToken = randomText(backend, 32),
): ServerAuth {
  const now = backend.now()
  return backend.database.write(() => {
    const { id } = backend.database.run(
      `INSERT INTO sessions
         (account, refresh_digest, refresh_expires_at, device_id, device_model, platform, utc_offset, created_at)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
      [
        account,
        tokenDigest(refreshToken),
        now + REFRESH_SECONDS,
        device.id,
        device.model,
        device.platform,
        ownOffset(backend),
        now,
      ],
    )
    return grantAccess(backend, id, refreshToken)
  })
}

/** Gives the owner of a refresh token a new access token, or null when the session has ended. */
export function renewSession(backend: Backend, refreshToken: string): ServerAuth | null {
  const session = backend.database.get<{ id: number }>(
    'SELECT id FROM sessions WHERE refresh_digest = ? AND refresh_expires_at > ?',
    [tokenDigest(refreshToken), backend.now()],
  )
  return session && backend.database.write(() => grantAccess(backend, session.id, refreshToken))
}

function grantAccess(backend: Backend, session: number, refreshToken: string): ServerAuth {
  const { database } = backend
  const now = backend.now()
  const accessToken = randomText(backend, 32)
  const refreshEnd = now + REFRESH_SECONDS
  database.run('DELETE FROM access_tokens WHERE session = ? AND expires_at <= ?', [
    session,
    now - ACCESS_SECONDS,
  ])
  database.run('INSERT INTO access_tokens VALUES (?, ?, ?)', [
    tokenDigest(accessToken),
    session,
    now + ACCESS_SECONDS,
  ])
  database.run('UPDATE sessions SET refresh_expires_at = ? WHERE id = ?', [refreshEnd, session])
  return {
    access_token: accessToken,
    access_expires_at: now + ACCESS_SECONDS,
    refresh_token: refreshToken,
    refresh_expires_at: refreshEnd,
    session_id: String(session),
    token_id: String(session),
  }
}

export type SessionLookup = { kind: 'open'; session: Session } | { kind: 'expired' } | { kind: 'unknown' }

/** Who sends a request. `tz` is the device's offset as it sends it, or empty. */
export function readSession(backend: Backend, request: ServiceRequest, tz: string): SessionLookup {
  const token = bearerOf(request)
  const row = backend.database.get<Session & { expires_at: number; time_zone: string | null }>(
    `SELECT sessions.*, language, time_zone, expires_at FROM access_tokens
     JOIN sessions ON sessions.id = session JOIN accounts ON accounts.id = account
     WHERE digest = ?`,
    tokenDigest(token),
  )
  if (!row) return { kind: 'unknown' }
  if (row.expires_at <= backend.now()) return { kind: 'expired' }
  const offset = offsetOfTz(tz) ?? row.utc_offset
  if (offset !== row.utc_offset)
    backend.database.run('UPDATE sessions SET utc_offset = ? WHERE id = ?', [offset, row.id])
  const zone = request.headers['time-zone']
  if (zone && zone !== row.time_zone) noteTimeZone(backend, row.account, zone)
  return { kind: 'open', session: { ...row, utc_offset: offset } }
}

/** Whether a request names a session that is or was one. The owner of an ended token is told so, and renews it. */
export const isKnownDevice = ({ backend, request }: { backend: Backend; request: ServiceRequest }): boolean =>
  readSession(backend, request, '').kind !== 'unknown'

export function bearerOf({ headers }: ServiceRequest): string {
  return (headers.authorization ?? '').replace(/^Bearer\s*/i, '')
}

/** Before a device has told its offset, it is most likely that of this machine. */
const ownOffset = ({ clock }: Backend) => -new Date(clock.now()).getTimezoneOffset()
