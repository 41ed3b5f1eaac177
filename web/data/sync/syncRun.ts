/** One run of the sync: its requests follow each other with the spacing the service asks for. */
import { ServiceCode } from '@common/service/answer'
import type { Outcome, RequestOptions } from '@web/services'
import { wait } from '@web/services/timers'
import type { DataContext } from '../context'
import { changeMemos } from '../memos/storeMemos'
import { ownerOf } from '../owner'

/** The two generations of the service's interface are spaced apart from each other. */
type Generation = 'v1' | 'v2'

/** This many requests without any answer in a row mean that there is no connection. */
const MOST_SILENT_REQUESTS = 3

const SESSION_ENDED: number[] = [ServiceCode.tokenRejected, ServiceCode.tokenExpired]

/** The run ends here: the connection is gone, or someone stopped it. Nothing is lost, the next run goes on. */
class SyncStopped extends Error {
  override name = 'SyncStopped'
}

export class SyncRun {
  private last: { generation: Generation; endedAt: number } | null = null
  private silentRequests = 0
  /** The service has newer versions of memos that were to be pushed: pull again. */
  isOutdated = false
  /** A request got lost on the way. What it was for is still queued. */
  hasFailures = false
  /** An upload had no answer. Others may take minutes to end like that, while the texts behind them wait. */
  isStoreSilent = false
  /** How many memos and tags it has brought or changed. */
  updateMemoNum = 0
  tagUpdated = 0

  constructor(
    readonly context: DataContext,
    private readonly owner: unknown,
    readonly signal: AbortSignal,
    /** Whether lists want to hear of every page that arrives. */
    readonly notifiesLists: boolean,
  ) {}

  async request<Data>(
    generation: Generation,
    send: (options: RequestOptions) => Promise<Outcome<Data>>,
  ): Promise<Outcome<Data>> {
    await this.waitForTurn(generation)
    if (this.signal.aborted) throw new SyncStopped('The sync was stopped')
    const outcome = await send({ signal: this.signal, silent: 'failures' })
    this.last = { generation, endedAt: this.context.services.environment.clock.now() }

    this.hasFailures ||= outcome.kind === 'failed'
    const isSilent = outcome.kind === 'failed' && outcome.status === undefined
    this.silentRequests = isSilent ? this.silentRequests + 1 : 0
    if (this.signal.aborted) throw new SyncStopped('The sync was stopped')
    // Says nothing about the change that was sent: the session is over.
    if (outcome.kind === 'refused' && SESSION_ENDED.includes(outcome.code))
      throw new SyncStopped('Signed out')
    if (this.silentRequests >= MOST_SILENT_REQUESTS) throw new SyncStopped('The service does not answer')
    return outcome
  }

  /** Stores what an answer brought, unless another user has taken the database over since the run began. */
  change<Result>(change: () => Promise<Result>): Promise<Result> {
    return changeMemos(this.context, async () => {
      if ((await ownerOf(this.context.database)) !== this.owner)
        throw new SyncStopped('Another user signed in')
      return change()
    })
  }

  private async waitForTurn(generation: Generation): Promise<void> {
    if (this.last?.generation !== generation) return
    const { clock, configuration } = this.context.services.environment
    const spacing = configuration.syncSpacing[generation]
    // A clock that was set back meanwhile would have us wait for hours.
    const rest = Math.min(this.last.endedAt + spacing - clock.now(), spacing)
    if (rest > 0) await wait(clock, rest)
  }
}
