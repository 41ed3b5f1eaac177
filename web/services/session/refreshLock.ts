import type { ClientEnvironment } from '../environment'
import { repeat, wait } from '../timers'
import { AuthError } from './authError'
import { SESSION_KEYS, type AuthStorage } from './authStorage'

/** Long enough for a slow answer; after it, the window that held the lock counts as gone. */
const LEASE = 20_000

interface LockRecord {
  owner: string
  expires_at: number
}

type Step = () => Promise<string>

/** Lets one window at a time renew the token. Where the platform has no locks, a record in the storage is one. */
export function createRefreshLock(environment: ClientEnvironment, stored: AuthStorage) {
  const { clock, locks, random, log } = environment

  async function withPlatformLock(step: Step): Promise<string> {
    let outcome: Promise<string> | undefined
    try {
      await locks?.hold('kovra-auth-refresh', () => (outcome = step()))
    } catch (error) {
      if (!outcome) log.warn('[auth] navigator-locks-failed', error)
    }
    return outcome ?? withStorageLock(step)
  }

  async function withStorageLock(step: Step): Promise<string> {
    const owner = random.uuid()
    const before = stored.getAccessToken()
    const holder = () => stored.readJson<LockRecord>(SESSION_KEYS.refreshLock)
    const isTaken = (lock: LockRecord | null) => {
      const left = (lock?.expires_at ?? 0) - clock.now()
      return lock?.owner !== owner && left > 0 && left <= LEASE
    }

    if (isTaken(holder())) return tokenOfOtherWindow(before, 15_000)
    stored.writeJson(SESSION_KEYS.refreshLock, { owner, expires_at: clock.now() + LEASE })
    // Two windows may have found it free at once. The one that wrote last has it.
    await wait(clock, 40)
    if (holder()?.owner !== owner) return tokenOfOtherWindow(before, 5000)
    try {
      return await step()
    } finally {
      if (holder()?.owner === owner) stored.remove(SESSION_KEYS.refreshLock)
    }
  }

  async function tokenOfOtherWindow(previous: string, longest: number): Promise<string> {
    const token = await waitForTokenChange(previous, longest)
    if (!token) throw new AuthError('Network Error', 'network')
    return token
  }

  /** The token that another window stores in place of the previous one; empty when none comes in time. */
  function waitForTokenChange(previous: string, longest: number): Promise<string> {
    const end = clock.now() + longest
    return new Promise((resolve) => {
      const look = () => {
        const token = stored.getAccessToken()
        const isNew = token !== '' && token !== previous
        if (!isNew && clock.now() < end) return
        stopLooking()
        stopListening()
        resolve(isNew ? token : '')
      }
      // Some web views miss storage events.
      const stopLooking = repeat(clock, 250, look)
      const stopListening = stored.onOtherWindowChange(look)
    })
  }

  return { withRefreshLock: locks ? withPlatformLock : withStorageLock, waitForTokenChange }
}

export type RefreshLock = ReturnType<typeof createRefreshLock>
