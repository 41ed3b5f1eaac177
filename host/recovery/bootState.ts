/**
 * Counts starts that never reach a working main window:
 *
 *   marked (pending) -> acknowledged, count 0
 *   marked (pending) -> marked again, count + 1 -> … -> three in a row: the recovery window opens
 *
 * "Try again" in the recovery window gives one start that isn't counted. Nothing here may stop the
 * client from starting: every failure is logged and answered with the value that lets it start.
 */
import { existsSync, readFileSync, renameSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { isNumber, isRecord, isText, parseJson } from '@common/checks'
import { writeSafely } from '../writeSafely'
import type { LogBootError } from './errorLog'

const FAILED_STARTS_BEFORE_RECOVERY = 3

export interface BootRecoveryState {
  /** A start was marked and not yet acknowledged. */
  pending: boolean
  failCount: number
  lastBootAt: string | null
  lastAckAt: string | null
  shellFailures: number
  /** The next start is a normal one that isn't counted. */
  retryOnce: boolean
}

const INITIAL_STATE: BootRecoveryState = {
  pending: false,
  failCount: 0,
  lastBootAt: null,
  lastAckAt: null,
  shellFailures: 0,
  retryOnce: false,
}

const shouldEnterRecovery = (state: BootRecoveryState | null): boolean =>
  (state?.failCount ?? 0) >= FAILED_STARTS_BEFORE_RECOVERY

export class BootRecovery {
  private readonly path: string
  private isMarked = false

  constructor(
    userDataFolder: string,
    private readonly logBootError: LogBootError,
  ) {
    this.path = join(userDataFolder, 'boot-recovery.json')
  }

  /** Decides what this start is to be, and counts it. */
  beginStart(): 'normal' | 'recovery' {
    const state = this.readBootState()
    if (this.consumeRetryOnce(state)) return 'normal'
    if (shouldEnterRecovery(state)) return 'recovery'
    return this.markBootStarted().enterRecovery ? 'recovery' : 'normal'
  }

  /** Answers null for a file that is missing or unusable; an unusable one is moved aside. */
  readBootState(): BootRecoveryState | null {
    try {
      if (!existsSync(this.path)) return null
      const stored = parseJson(readFileSync(this.path, 'utf8'))
      if (isRecord(stored)) return normalise(stored)
      rmSync(`${this.path}.bad`, { force: true })
      renameSync(this.path, `${this.path}.bad`)
    } catch (error) {
      this.logBootError(error)
    }
    return null
  }

  writeBootState(state: BootRecoveryState): boolean {
    try {
      writeSafely(this.path, JSON.stringify(state))
      return true
    } catch (error) {
      this.logBootError(error)
      return false
    }
  }

  /** Only the first call of a process counts. */
  markBootStarted(): { enterRecovery: boolean; failCount?: number } {
    if (this.isMarked) return { enterRecovery: false }
    this.isMarked = true
    const state = this.readBootState() ?? INITIAL_STATE
    const failCount = state.failCount + (state.pending ? 1 : 0)
    const marked = { ...state, pending: true, failCount, lastBootAt: new Date().toISOString() }
    return this.writeBootState(marked)
      ? { enterRecovery: shouldEnterRecovery(marked), failCount }
      : { enterRecovery: false }
  }

  /** The client works, or starts anew after a recovery: the count begins again. */
  acknowledgeBoot(): boolean {
    return this.change({
      pending: false,
      failCount: 0,
      shellFailures: 0,
      lastAckAt: new Date().toISOString(),
    })
  }

  /** This start neither failed nor succeeded. */
  forgetStart(): void {
    this.change({ pending: false })
  }

  setRetryOnce(): boolean {
    return this.change({ retryOnce: true })
  }

  /** Answers whether this start is the uncounted one. It isn't when the flag can't be cleared: else it would stay. */
  consumeRetryOnce(state: BootRecoveryState | null): boolean {
    return state?.retryOnce === true && this.writeBootState({ ...state, retryOnce: false })
  }

  clearShellFailures(): void {
    this.change({ shellFailures: 0 })
  }

  private change(changes: Partial<BootRecoveryState>): boolean {
    return this.writeBootState({ ...(this.readBootState() ?? INITIAL_STATE), ...changes })
  }
}

const normalise = (stored: Record<string, unknown>): BootRecoveryState => ({
  pending: stored.pending === true,
  failCount: isNumber(stored.failCount) ? stored.failCount : 0,
  lastBootAt: isText(stored.lastBootAt) && stored.lastBootAt !== '' ? stored.lastBootAt : null,
  lastAckAt: isText(stored.lastAckAt) && stored.lastAckAt !== '' ? stored.lastAckAt : null,
  shellFailures: isNumber(stored.shellFailures) ? stored.shellFailures : 0,
  retryOnce: stored.retryOnce === true,
})
