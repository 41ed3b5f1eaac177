import { EnhancedLogger } from '../log/logging'

export interface NetworkMonitorOptions {
  checkInterval: number
  minCheckInterval: number
  maxCheckInterval: number
  timeout: number
  retryDelay: number
  maxRetries: number
  /** Adapts the interval to how calm the network is. */
  enableSmartDetection: boolean
  backoffMultiplier: number
  /** Completed checks in a row before the interval grows. */
  stabilityThreshold: number
  /** Failed checks in a row before it shrinks. A check that finds nobody online has not failed. */
  instabilityThreshold: number
  checkUrls: readonly string[]
  /** Counts the checks and how long they took. */
  enableMetrics: boolean
  /** Answers or fails within the time-out. */
  isReachable: (address: string, timeout: number) => Promise<boolean>
  /** Tells the main page. Called with each verdict that differs from the one before. */
  tell: (isOnline: boolean) => void
}

const DEFAULTS = {
  checkInterval: 30_000,
  minCheckInterval: 10_000,
  maxCheckInterval: 300_000,
  timeout: 5_000,
  retryDelay: 2_000,
  maxRetries: 2,
  enableSmartDetection: true,
  backoffMultiplier: 1.5,
  stabilityThreshold: 3,
  instabilityThreshold: 2,
  enableMetrics: true,
} satisfies Partial<NetworkMonitorOptions>

const DURATIONS_KEPT = 100

const emptyMetrics = () => ({
  totalChecks: 0,
  successfulChecks: 0,
  failedChecks: 0,
  statusChanges: 0,
  lastStatusChange: null as string | null,
  averageResponseTime: 0,
  responseTimes: [] as number[],
})

const log = new EnhancedLogger('networkMonitor')
const pause = (time: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, time))
const wordOf = (isOnline: boolean): string => (isOnline ? '在线' : '离线')

/** Decides whether the client is online, apart from the pages' own signs, ever less often while all is calm. */
export class NetworkMonitor {
  private options: NetworkMonitorOptions
  private lastStatus: boolean | null = null
  private currentInterval: number
  private timer: NodeJS.Timeout | null = null
  private isStopped = true
  private consecutiveSuccesses = 0
  private consecutiveFailures = 0
  private isStable = true
  private metrics = emptyMetrics()

  constructor(
    options: Partial<NetworkMonitorOptions> &
      Pick<NetworkMonitorOptions, 'checkUrls' | 'isReachable' | 'tell'>,
  ) {
    this.options = { ...DEFAULTS, ...options }
    this.currentInterval = this.options.checkInterval
  }

  start(): void {
    if (this.timer) {
      log.warn('[网络监控] 已经启动，跳过重复启动')
      return
    }
    log.info(`[网络监控] 启动，初始检测间隔: ${this.currentInterval}ms`)
    this.isStopped = false
    void this.check()
    this.scheduleNext()
  }

  /** A check under way ends and counts, but schedules nothing. */
  stop(): void {
    this.isStopped = true
    if (!this.timer) return
    clearTimeout(this.timer)
    this.timer = null
    log.info('[网络监控] 已停止')
  }

  /** For good, with the window that it belongs to. */
  dispose(): void {
    log.info('[网络监控] 窗口关闭，清理资源')
    this.stop()
    log.info('[网络监控] 已清理')
  }

  // The next four are for who looks after a client whose connection is in doubt.

  getLastStatus = (): boolean | null => this.lastStatus

  /** A check of the loop's kind, now. */
  async forceCheck(): Promise<void> {
    log.info('[网络监控] 执行强制检测')
    await this.check()
  }

  updateOptions(changes: Partial<NetworkMonitorOptions>): void {
    this.options = { ...this.options, ...changes }
    log.info('[网络监控] 配置已更新:', changes)
  }

  resetMetrics(): void {
    this.metrics = emptyMetrics()
    log.info('[网络监控] 指标已重置')
  }

  getMonitorStatus(): Record<string, unknown> {
    return {
      isOnline: this.lastStatus,
      isStable: this.isStable,
      currentInterval: this.currentInterval,
      consecutiveSuccesses: this.consecutiveSuccesses,
      consecutiveFailures: this.consecutiveFailures,
      metrics: this.options.enableMetrics ? { ...this.metrics } : null,
    }
  }

  /** One fresh verdict, apart from the loop and its counters. */
  async queryStatus(): Promise<boolean> {
    const isOnline = await this.probe()
    log.info(`[网络监控] 手动查询状态: ${wordOf(isOnline)}`)
    return isOnline
  }

  private scheduleNext(): void {
    this.timer = setTimeout(async () => {
      const own = this.timer
      await this.check()
      // A stop, or a stop and a new start, came in between: the loop goes on elsewhere or not at all.
      if (!this.isStopped && this.timer === own) this.scheduleNext()
    }, this.currentInterval)
  }

  private async check(): Promise<void> {
    if (this.isStopped) return
    const start = Date.now()
    const verdict = await this.probe().catch((error: unknown) => {
      log.error('[网络监控] 检测失败，假设为离线状态', error)
      return null
    })
    const isOnline = verdict ?? false
    const duration = Date.now() - start
    this.record(duration, verdict !== null)

    const line = `${wordOf(isOnline)} (响应时间: ${duration}ms)`
    if (isOnline === this.lastStatus) log.debug(`[网络状态] ${line}`)
    else {
      this.lastStatus = isOnline
      if (this.options.enableMetrics) {
        this.metrics.statusChanges++
        this.metrics.lastStatusChange = new Date().toISOString()
      }
      log.info(`[网络状态变化] ${line}`)
      this.options.tell(isOnline)
    }
    if (!this.options.enableSmartDetection) return
    if (verdict === null) this.shortenInterval()
    else this.adaptInterval()
  }

  /** Up to three attempts, with growing pauses. Never fails: three failures mean offline. */
  private async probe(): Promise<boolean> {
    const { checkUrls, isReachable, timeout, retryDelay, maxRetries } = this.options
    for (let attempt = 0; attempt <= maxRetries; attempt++) {
      const address = checkUrls[Math.floor(Math.random() * checkUrls.length)]!
      try {
        if (await isReachable(address, timeout)) return true
      } catch (error) {
        log.debug(`[网络检测] 第 ${attempt + 1} 次尝试失败:`, (error as Error).message)
      }
      if (attempt < maxRetries) await pause(retryDelay * 2 ** attempt)
    }
    return false
  }

  private record(duration: number, isCompleted: boolean): void {
    const { metrics } = this
    if (!this.options.enableMetrics) return
    metrics.totalChecks++
    if (!isCompleted) {
      metrics.failedChecks++
      return
    }
    metrics.successfulChecks++
    metrics.responseTimes = [...metrics.responseTimes, duration].slice(-DURATIONS_KEPT)
    metrics.averageResponseTime =
      metrics.responseTimes.reduce((sum, time) => sum + time, 0) / metrics.responseTimes.length
  }

  private adaptInterval(): void {
    const { stabilityThreshold, backoffMultiplier, maxCheckInterval } = this.options
    this.consecutiveSuccesses++
    this.consecutiveFailures = 0
    if (this.consecutiveSuccesses < stabilityThreshold) return
    const interval = Math.min(this.currentInterval * backoffMultiplier, maxCheckInterval)
    if (interval === this.currentInterval) return
    this.currentInterval = interval
    this.isStable = true
    log.info(`[网络监控] 网络稳定，增加检测间隔到: ${interval}ms`)
  }

  private shortenInterval(): void {
    const { instabilityThreshold, backoffMultiplier, minCheckInterval } = this.options
    this.consecutiveFailures++
    this.consecutiveSuccesses = 0
    if (this.consecutiveFailures < instabilityThreshold) return
    this.currentInterval = Math.max(this.currentInterval / backoffMultiplier, minCheckInterval)
    this.isStable = false
    log.info(`[网络监控] 网络不稳定，减少检测间隔到: ${this.currentInterval}ms`)
  }
}
