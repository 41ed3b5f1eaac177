/**
 * The sync: a pull of what changed on the service, then a push of what changed here.
 *
 * idle -> waiting for other windows -> pulling -> pushing -> idle
 *
 * One sync runs at a time over all windows, by a lock that they share. Who asks for one while it runs gets
 * another right after it, since the running one may have read the queue already. A sync that is stopped, or
 * whose connection breaks, ends before its next request; everything it has not done is still queued.
 */
import { isMemoToolUrl, isSecondaryWindowUrl, isStandaloneUrl } from '@common/pages/windowRoutes'
import { RequestError, type TimerHandle } from '@web/services'
import type { DataContext } from '../context'
import { sweepPickedFiles } from '../files/sweepPickedFiles'
import { ownerOf } from '../owner'
import { sweepVideos } from '../videos/keptVideos'
import { hasFirstLoadEnded } from './cursors'
import { pullMemos } from './pullMemos'
import { pullTags } from './pullTags'
import { Push } from './push'
import { SyncRun } from './syncRun'

const LOCK = 'kovra-sync'

const FIRST_RETRY_MS = 5000
const LONGEST_RETRY_MS = 5 * 60_000

/** A memo that others keep changing must not keep the sync busy for ever. */
const MOST_ROUNDS = 5

export interface SyncResult {
  success: boolean
  message: string
  code: 'SUCCESS' | 'SYNCING' | 'PULL_ERROR' | 'PUSH_ERROR'
  error?: unknown
  data?: {
    /** Milliseconds. */
    duration: number
    pullSuccess: boolean
    pushSuccess: boolean
    updatedMemoCount?: number
    tagUpdated?: number
  }
}

export interface Sync {
  /** Starts a sync and says whether it did. The bus tells when it ends. */
  sync(notifiesLists?: boolean): boolean
  /** Starts a sync also while the page counts as offline. Rejects with a `SyncResult` that says why. */
  syncWithPromise(notifiesLists?: boolean): Promise<SyncResult>
  /**
   * Brings what other devices have written, and sends nothing. Views don't show it as a sync. Whoever shows one of the
   * memos hears "memo-updated".
   */
  lookForNews(): Promise<void>
  /** Ends the running sync before its next request. */
  stop(): void
}

export function createSync(context: DataContext, ready: () => Promise<void>): Sync {
  const { state, services } = context
  const { environment } = services
  let running: AbortController | null = null
  let looking: AbortController | null = null
  let isWantedAgain = false
  let failuresInARow = 0
  let retry: TimerHandle | null = null

  /** After a failure nobody else may ask for a sync for a long time, and what waits would go on waiting. */
  function planRetry(hasFailed: boolean): void {
    if (retry !== null) environment.clock.clearTimeout(retry)
    retry = null
    failuresInARow = hasFailed ? failuresInARow + 1 : 0
    if (!hasFailed) return
    const delay = Math.min(FIRST_RETRY_MS * 2 ** (failuresInARow - 1), LONGEST_RETRY_MS)
    retry = environment.clock.setTimeout(() => void sync(), delay)
  }

  function mayPull(): boolean {
    const address = environment.pageAddress()
    const needsMemos = !isStandaloneUrl(address) || isMemoToolUrl(address)
    return needsMemos && services.authSession.hasSession()
  }

  /** Only the main window syncs, and only for someone who is signed in. */
  const maySync = () => mayPull() && !isSecondaryWindowUrl(environment.pageAddress())

  async function start(notifiesLists: boolean): Promise<SyncResult> {
    const controller = new AbortController()
    running = controller
    // It begins with the same question, and what it sends must not wait for another answer.
    looking?.abort()
    state.isSyncing = true
    isWantedAgain = false
    context.tell('sync-start')
    const { locks } = environment
    let hasFailed = true
    async function run(): Promise<SyncResult> {
      await ready()
      const owner = await ownerOf(context.database)
      const run = new SyncRun(context, owner, controller.signal, notifiesLists)
      const result = await runCycle(run)
      hasFailed = !result.success
      return result
    }
    try {
      return (await (locks ? locks.hold(LOCK, run) : run()))!
    } catch (error) {
      // The database can't be opened, for instance.
      return endEarly(context, error)
    } finally {
      running = null
      state.isSyncing = false
      state.isInit = false
      state.isPulling = false
      planRetry(hasFailed && !controller.signal.aborted)
      if (isWantedAgain && !hasFailed) sync(notifiesLists)
    }
  }

  function sync(notifiesLists = false): boolean {
    if (running) isWantedAgain = true
    if (running || state.isOffline || !maySync()) return false
    void start(notifiesLists).catch((error) => environment.log.error('Sync failed', error))
    return true
  }

  async function lookForNews(): Promise<void> {
    if (running || looking || state.isOffline || !mayPull()) return
    const controller = (looking = new AbortController())
    const { locks, log } = environment
    async function look(): Promise<void> {
      await ready()
      // That takes minutes, and views show it.
      if (!(await hasFirstLoadEnded(context))) return void sync()
      const run = new SyncRun(context, await ownerOf(context.database), controller.signal, true)
      await pullMemos(run)
      // Tags of theirs may have got other names: an open list would show none, and a new memo get the wrong tag. The
      // names arrive after the memos, so a look may bring them alone.
      await pullTags(run)
    }
    try {
      // Who syncs in another window brings the news too.
      await (locks ? locks.hold(LOCK, look, { ifFree: true }) : look())
      // There is a connection again, so what failed before need not wait any longer.
      if (retry !== null) sync()
    } catch (error) {
      if (controller.signal.aborted) return
      log.warn('No news', error instanceof RequestError ? error.outcome : error)
      planRetry(true)
    } finally {
      looking = null
      if (!running) state.isPulling = false
    }
  }

  return {
    sync,
    lookForNews,
    async syncWithPromise(notifiesLists = false) {
      if (running) return { success: false, code: 'SYNCING', message: '同步正在进行中，请稍后再试' }
      const result = await start(notifiesLists)
      if (!result.success) throw result
      return result
    },
    stop() {
      running?.abort()
      looking?.abort()
      planRetry(false)
    },
  }
}

async function runCycle(run: SyncRun): Promise<SyncResult> {
  const { clock } = run.context.services.environment
  const startedAt = clock.now()
  let isPulled = false
  let queued = 0
  const data = (isPushed: boolean) => ({
    duration: clock.now() - startedAt,
    pullSuccess: isPulled,
    pushSuccess: isPushed,
  })
  try {
    for (let round = 0; round === 0 || (run.isOutdated && round < MOST_ROUNDS); round++) {
      isPulled = run.isOutdated = false
      const push = new Push(run)
      await push.pull()
      await pullTags(run)
      isPulled = true
      await push.sendAll()
      queued += push.size
    }
    await sweepVideos(run.context)
    await sweepPickedFiles(run.context)
    if (run.hasFailures) throw new Error('部分更改未能送达')
    const { updateMemoNum, tagUpdated } = run
    if (queued || updateMemoNum || tagUpdated) run.context.tell('sync-finish')
    else run.context.tell('sync-app-finish')
    return {
      success: true,
      code: 'SUCCESS',
      message: '同步完成',
      data: { ...data(true), updatedMemoCount: updateMemoNum, tagUpdated },
    }
  } catch (error) {
    return endEarly(run.context, error, data(false))
  }
}

/** Whoever heard the sync begin hears its end too. */
function endEarly({ services, tell }: DataContext, error: unknown, data?: SyncResult['data']): SyncResult {
  services.environment.log.warn('Sync ended early', error instanceof RequestError ? error.outcome : error)
  tell('sync-finish')
  const reason = error instanceof Error && error.message ? error.message : '同步失败'
  return {
    success: false,
    code: data?.pullSuccess ? 'PUSH_ERROR' : 'PULL_ERROR',
    message: `${data?.pullSuccess ? '推送数据' : '拉取数据'}失败: ${reason}`,
    error,
    data,
  }
}
