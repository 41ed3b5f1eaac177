import { ServiceCode } from '@common/service/answer'
import { textDigest } from '@common/service/signature'
import type { ClientEnvironment } from '../environment'
import { wait } from '../timers'
import type { ApplyOptions, ApplyResult } from './authSession'
import { SESSION_KEYS, isLegacyToken, type AuthStorage } from './authStorage'
import type { RefreshLock } from './refreshLock'
import { tokensOf, type AskForTokens, type TokenAnswer } from './tokenRequests'

/** For so long the service gives the same session for the same request id. */
const WINDOW = 600_000
const FIRST_DELAY = 2000
const LONGEST_DELAY = 30_000

interface ExchangeRecord {
  request_id: string
  old_token_fingerprint: string
  created_at: number
  /** The attempt that is asking the service now; empty when none is. */
  owner: string
  owner_at: number
  status: 'pending' | 'invalid'
  last_error: string
}

interface Parts {
  stored: AuthStorage
  lock: RefreshLock
  ask: AskForTokens
  applyAuth: (auth: NonNullable<ReturnType<typeof tokensOf>>, options: ApplyOptions) => ApplyResult
  expireSession: (reason: string) => void
  authLog: (event: string, data?: object) => void
}

/**
 * Trades a token of the service's older form for a full session. Several windows may start this at once:
 * the record in the storage lets one of them ask, and gives all attempts the same request id, so that the
 * service makes one session even when an answer was lost.
 */
export function createLegacyExchange({ clock, random }: ClientEnvironment, parts: Parts) {
  const { stored, lock, ask, applyAuth, expireSession, authLog } = parts
  const readRecord = () => stored.readJson<ExchangeRecord>(SESSION_KEYS.exchange)

  function claim(legacyToken: string): ExchangeRecord | null {
    const now = clock.now()
    const fingerprint = textDigest(legacyToken)
    const known = readRecord()
    const isUsable = known?.old_token_fingerprint === fingerprint && now - known.created_at <= WINDOW
    if (isUsable && known.owner && known.status === 'pending' && now - known.owner_at < WINDOW) return null
    const record: ExchangeRecord = {
      request_id: isUsable ? known.request_id : random.uuid(),
      old_token_fingerprint: fingerprint,
      created_at: isUsable ? known.created_at : now,
      owner: random.uuid(),
      owner_at: now,
      status: 'pending',
      last_error: '',
    }
    stored.writeJson(SESSION_KEYS.exchange, record)
    return record
  }

  function release(
    { request_id }: ExchangeRecord,
    status: ExchangeRecord['status'],
    lastError: string,
  ): void {
    const record = readRecord()
    if (record?.request_id !== request_id) return
    const released = { ...record, status, last_error: lastError, owner: '', owner_at: 0 }
    stored.writeJson(SESSION_KEYS.exchange, released)
  }

  return async function exchange(): Promise<void> {
    const legacyToken = stored.getAccessToken()
    const generation = stored.getGeneration()
    const isCurrent = () =>
      stored.getGeneration() === generation &&
      stored.getAccessToken() === legacyToken &&
      !stored.readAuth()?.refresh_token
    if (!isLegacyToken(legacyToken)) return

    const end = clock.now() + WINDOW
    for (let delay = FIRST_DELAY; clock.now() <= end; delay = Math.min(delay * 2, LONGEST_DELAY)) {
      if (!isCurrent()) return
      const record = claim(legacyToken)
      if (!record) {
        if (await lock.waitForTokenChange(legacyToken, 5000)) return
      } else {
        const parameters = { exchange_request_id: record.request_id }
        const answer = await ask('/auth/exchange', parameters, { token: legacyToken })
        if (!isCurrent()) return authLog('exchange-late-error-ignored')
        const tokens = tokensOf(answer)
        if (tokens) {
          applyAuth(tokens, { expectedGen: generation })
          return authLog('exchange-ok')
        }
        if (answer.kind === 'answer' && answer.code === ServiceCode.tokenRejected) {
          release(record, 'invalid', '')
          return expireSession('exchange-10')
        }
        release(record, 'pending', describe(answer))
        authLog('exchange-retry')
      }
      await wait(clock, delay)
    }
    authLog('exchange-window-expired')
  }
}

const describe = (answer: TokenAnswer) =>
  answer.kind === 'answer' ? `unexpected code ${answer.code}` : `http ${answer.status ?? 0}`
