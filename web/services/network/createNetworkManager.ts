/*
 * Keeps one verdict, online or offline, and tells listeners when it turns. Word of a change comes
 * from the host, from window signals and from the page's own checks; all of it ends in
 * updateStatus, which also decides whether timed checks go on. Both kinds of check pass through
 * check, which drops needless or overlapping runs and adjusts the rhythm behind the next timer.
 * Host and window are heard only after init, and destroy freezes the verdict.
 */
import { isOnThisMachine } from '@common/pages/configuration'
import type { User } from '@common/service/answer'
import { isSyncingPage } from '../address/pageKinds'
import { exchange } from '../api/http'
import type { ApiClient } from '../api/apiClient'
import type { ClientEnvironment, PageState, TimerHandle } from '../environment'
import { FIRST_RHYTHM, canSkipCheck, nextCheckAfter, rhythmAfter } from './checkRhythm'
import type { NetworkConfig, NetworkListener, NetworkManager } from './networkManager'

const PROBE_TIMEOUT = 3000
const RETRY_DELAY = 2000
/**
 * Retries come on top of the first try: three tries at most, with waits of 2 and then 4 seconds
 * between them.
 */
const MOST_RETRIES = 2
/** A connection that has just come back is rarely steady at once. */
const SETTLING_TIME = 1000

export function createNetworkManager(
  environment: ClientEnvironment,
  page: PageState,
  ApiClient: ApiClient,
): NetworkManager {
  const { clock, configuration, host, window, log } = environment
  /** Then it answers without a network too. */
  const isServiceHere = isOnThisMachine(configuration.serviceAddress)
  const listeners = new Set<NetworkListener>()
  const endings: (() => void)[] = []
  const config: NetworkConfig = {
    timeout: 5000,
    checkUrl: '/user/me',
    lightweightCheckUrl: '/favicon.ico',
  }
  let isOnline = false
  let hasVerdict = false
  let isChecking = false
  let lastCheckTime = 0
  let lastSuccessfulCheck = 0
  let rhythm = FIRST_RHYTHM
  // Null while no timed check is planned. The handle also tells a callback whether it still
  // belongs to the current round.
  let nextCheck: TimerHandle | null = null
  let isDestroyed = false

  function updateStatus(online: boolean, source: string): void {
    if (isDestroyed) return
    // Views begin as online, so they hear of the first verdict in any case.
    const isNews = online !== isOnline || !hasVerdict
    isOnline = online
    hasVerdict = true
    // The host tells only what has changed for it. It may never have seen this outage, or look again only minutes later.
    const isChecked = host.kind === 'desktop' ? !online : nextCheck !== null
    // News drops the running timer, whose delay was reckoned for the other state: up to 300
    // seconds online, 10 offline. Without news it keeps its time.
    if (isNews || !isChecked) stopAutoCheck()
    if (isChecked) startAutoCheck()
    if (!isNews) return
    log.info(online ? '✅ 网络恢复' : '📴 网络断开', source)
    for (const listener of listeners)
      try {
        listener(online, source)
      } catch (error) {
        log.error('网络状态监听器执行失败:', error)
      }
  }

  /** Any answer will do. It is the service that must be reached, not the internet at large. */
  async function probeService(): Promise<boolean> {
    const address = new URL(config.lightweightCheckUrl, ApiClient.baseUrl()).href
    const request = { method: 'HEAD', mode: 'no-cors', address, headers: {}, timeout: PROBE_TIMEOUT } as const
    const reply = await exchange(environment, request)
    // A status proves that something answered, even where the reply is of another kind.
    return reply.kind === 'reply' || reply.status !== undefined
  }

  /** Reads the signed-in user afresh: another device may have changed the record. */
  async function askForUser(): Promise<boolean> {
    const outcome = await ApiClient.get<User>(config.checkUrl, {}, { silent: true, timeout: config.timeout })
    if (outcome.kind === 'done' && outcome.data) page.updateUser({ ...outcome.data, updated_at: clock.now() })
    // Every outcome but 'failed' counts as online, also one that brings no user.
    return outcome.kind !== 'failed'
  }

  async function check(source: string, run: () => Promise<boolean>): Promise<boolean> {
    const now = clock.now()
    // Once the page counts as offline, the checks that went well before say nothing more.
    const isSkipped =
      isOnline && source !== 'manual' && canSkipCheck(rhythm, now - lastCheckTime, now - lastSuccessfulCheck)
    // While another check runs, the caller gets the last verdict at once, not that check's result.
    // This holds for 'manual' too.
    if (isChecking || isSkipped) return isOnline
    isChecking = true
    lastCheckTime = now
    // If the run rejects, the flag still falls, but rhythm and verdict stay as they were and the
    // caller gets the error.
    const hasSucceeded = await run().finally(() => (isChecking = false))
    // Must come before updateStatus, which may set the next timer by this rhythm.
    rhythm = rhythmAfter(rhythm, hasSucceeded)
    if (hasSucceeded) lastSuccessfulCheck = clock.now()
    updateStatus(hasSucceeded, source)
    return hasSucceeded
  }

  async function checkNetworkStatus(source = 'manual'): Promise<boolean> {
    return check(source, probeService)
  }

  async function fullCheck(retry: number): Promise<boolean> {
    const hasSucceeded = await check('manual', askForUser)
    // The caller gets the result of the first try. Later ones run on their own and are heard of
    // through the listeners; a connection that has come back meanwhile ends them.
    if (!hasSucceeded && retry < MOST_RETRIES)
      clock.setTimeout(() => !isOnline && void fullCheck(retry + 1), RETRY_DELAY * 2 ** retry)
    return hasSucceeded
  }

  async function init(): Promise<void> {
    // Listening begins before the host is asked, so that a change during the wait is heard.
    endings.push(
      host.listen('network-status-changed', (online) => updateStatus(online, 'main-process')),
      window.listen('offline', () => {
        // Losing the network says nothing about a service on this machine, so it is asked
        // directly.
        if (isServiceHere) void checkNetworkStatus()
        else updateStatus(false, 'browser-offline')
      }),
      window.listen('online', () =>
        clock.setTimeout(() => void checkNetworkStatus('browser-online'), SETTLING_TIME),
      ),
      window.listen('visible', () => void checkNetworkStatus('visibility-change')),
    )
    if (host.kind === 'desktop')
      try {
        return updateStatus(await host.request('get-network-status'), 'main-process')
      } catch (error) {
        log.warn('无法从主进程获取网络状态:', error)
      }
    updateStatus(isServiceHere || window.isOnline(), 'browser-api')
  }

  function startAutoCheck(): void {
    if (nextCheck !== null) return
    const timer = clock.setTimeout(
      async () => {
        await checkNetworkStatus('auto-check')
        // Ended meanwhile, or begun anew.
        if (nextCheck !== timer) return
        // Without this, startAutoCheck would take the timer that has just fired for a running one
        // and plan nothing.
        nextCheck = null
        startAutoCheck()
      },
      nextCheckAfter(rhythm, isOnline),
    )
    nextCheck = timer
  }

  function stopAutoCheck(): void {
    if (nextCheck !== null) clock.clearTimeout(nextCheck)
    nextCheck = null
  }

  function addListener(listener: NetworkListener): () => void {
    listeners.add(listener)
    return () => listeners.delete(listener)
  }

  return {
    get isOnline() {
      return isOnline
    },
    init,
    addListener,
    onBackOnline: (run) =>
      addListener((online) => {
        if (!online || !page.user()?.id || !isSyncingPage(environment.pageAddress())) return
        // Looks again after a second: a connection that is gone by then runs nothing.
        clock.setTimeout(() => isOnline && run(), SETTLING_TIME)
      }),
    checkNetworkStatus,
    forceFullCheck: () => (page.user() ? fullCheck(0) : checkNetworkStatus()),
    getStatus: () => ({ isOnline, isChecking, lastCheckTime, lastSuccessfulCheck, rhythm }),
    updateConfig: (changes) => void Object.assign(config, changes),
    startAutoCheck,
    stopAutoCheck,
    destroy() {
      isDestroyed = true
      stopAutoCheck()
      // Empties the list while ending the listening, so a second call ends nothing twice.
      endings.splice(0).forEach((end) => end())
      listeners.clear()
    },
  }
}
