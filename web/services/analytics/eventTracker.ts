/*
 * Collects usage events in memory and posts them in batches to the analytics service. An event is
 * described when it is tracked, waits in one queue and leaves with the next flush: 50 ms after a
 * burst began, with the tenth event, at once when urgent, or on the interval, hiding or unloading.
 * Nothing is sent until init has set a session id, and that id is also the sign that the tracker
 * has started. Half an hour without activity renews it. destroy ends the timers and listeners,
 * sends what is left and clears the id.
 */
import type { ParameterValue } from '@common/service/signature'
import { applicationVersion } from '@common/versions'
import { SignedApiClient } from '../api/signedApiClient'
import { getDeviceId } from '../device'
import type { ClientEnvironment, PageState, TimerHandle } from '../environment'
import { repeat } from '../timers'

const APP_ID = 1000
/** Without activity for so long, a session is over. */
const SESSION_LENGTH = 30 * 60_000
const FLUSH_INTERVAL = 5000
const IDLE_CHECK_INTERVAL = 60_000
/** Events of one burst go together. */
const BURST = 50
const FULL_BATCH = 10

type Properties = Record<string, ParameterValue>

interface TrackedEvent extends Properties {
  event_id: string
  client_ts: number
  props: Properties
}

/** Counts what users use. It never fails towards its caller, and an event that cannot be sent is lost. */
export interface EventTracker {
  /**
   * With immediate, whatever already waits in the queue goes along in the same report.
   */
  track(eventId: string, properties?: Properties, immediate?: boolean): void
  /** Sends what waits. */
  flush(): Promise<void>
  init(): Promise<void>
  destroy(): void
  readonly isInitialized: boolean
  readonly sessionId: string
  readonly deviceId: string
  readonly queueLength: number
  /** Of the events that wait for the start. */
  readonly pendingQueueLength: number
}

/**
 * Stands in when no analytics are configured, so callers need no check of their own. isInitialized
 * stays false even after init.
 */
const COUNTS_NOTHING: EventTracker = {
  track() {},
  async flush() {},
  async init() {},
  destroy() {},
  isInitialized: false,
  sessionId: '',
  deviceId: '',
  queueLength: 0,
  pendingQueueLength: 0,
}

export function createEventTracker(environment: ClientEnvironment, page: PageState): EventTracker {
  const { configuration, clock, host, log, random, window } = environment
  const { analytics } = configuration
  // Whoever runs a service of their own counts nobody.
  if (!analytics) return COUNTS_NOTHING

  const client = new SignedApiClient(environment, {
    name: 'trackEventClient',
    baseURL: analytics.address,
    signing: { secret: analytics.signingKey, appId: APP_ID },
    getUserId: () => page.user()?.id,
  })
  // Holds events both before and after the start; the two length getters tell the cases apart by
  // isStarted.
  let queue: TrackedEvent[] = []
  let sessionId = ''
  // On the desktop init replaces this with the version the host answers, and keeps it if that
  // request fails.
  let version = host.kind === 'desktop' ? applicationVersion : '4.0.0'
  let lastActivity = clock.now()
  let burst: TimerHandle | null = null
  let endings: (() => void)[] = []
  const isStarted = () => sessionId !== ''
  const deviceId = () => (isStarted() ? getDeviceId(environment) : '')

  // Takes the session, user and time of this moment. An event that is sent after the session was
  // renewed still names the session in which it happened.
  function describeEvent(eventId: string, props: Properties): TrackedEvent {
    const user = page.user()
    return {
      app_id: APP_ID,
      device_id: deviceId(),
      user_id: String(user?.id ?? ''),
      register_source: user?.register_source ?? '',
      session_id: sessionId,
      ...placeOf(environment),
      version,
      client_ts: clock.now(),
      event_id: eventId,
      props,
    }
  }

  async function flush(): Promise<void> {
    // Whoever flushes first also cancels the burst timer; the next event then starts a new one.
    if (burst !== null) clock.clearTimeout(burst)
    burst = null
    if (queue.length === 0 || !isStarted()) return
    const events = queue
    // The queue is swapped before the await. Events tracked during the request go into the next
    // report, and a second flush meanwhile can't send these again.
    queue = []
    const outcome = await client.request('POST', '/api/v1/event/report', {
      request_id: random.uuid(),
      events,
    })
    if (outcome.kind === 'done') log.info(`✅ 成功上报 ${events.length} 个事件`)
    else log.error('❌ 事件上报失败:', outcome.message)
  }

  function enqueue(eventId: string, properties: Properties, immediate: boolean): void {
    queue.push(describeEvent(eventId, properties))
    // Before the start events wait: nobody knows yet to which session they belong.
    if (!isStarted()) return log.info('📝 事件追踪器未初始化，事件已存储到待处理队列:', eventId)
    // With nine waiting, the tenth event flushes here. Otherwise the first event of a burst sets
    // the timer and later ones leave it alone, so steady tracking can't push the report back.
    if (immediate || queue.length >= FULL_BATCH) void flush()
    else burst ??= clock.setTimeout(() => void flush(), BURST)
    lastActivity = clock.now()
  }

  function track(eventId: string, properties: Properties = {}, immediate = false): void {
    if (!eventId) return log.warn('❌ 无效的事件ID:', eventId)
    try {
      enqueue(eventId, properties, immediate)
    } catch (error) {
      // A full disk takes no device id, for one. Whatever the user was about goes on.
      log.error('track enqueue error:', error)
    }
  }

  /** The old and the new session; null while the old one goes on. */
  function renewSessionWhenIdle(): string | null {
    // Exactly 30 minutes still belong to the old session; one millisecond more begins a new one.
    if (clock.now() - lastActivity <= SESSION_LENGTH) return null
    const before = sessionId
    sessionId = random.uuid()
    return `${before} -> ${sessionId}`
  }

  // Leaves lastActivity as it was. When the user returns after 31 minutes, onVisible therefore
  // still sees the whole absence and tracks "app_open", even if this check has renewed the session
  // already.
  function noteIdle() {
    const change = renewSessionWhenIdle()
    if (change) log.info(`⏰ 定时器检测到会话超时，生成新会话: ${change}`)
  }

  function onHidden() {
    log.info('📱 页面隐藏，上报剩余事件')
    void flush()
  }

  function onVisible() {
    log.info(`📱 页面显示，距离上次活动: ${Math.round((clock.now() - lastActivity) / 1000)}秒`)
    const change = renewSessionWhenIdle()
    log.info(change ? `🔄 会话超时，生成新会话: ${change}` : '✅ 会话未超时，继续使用当前会话')
    if (change) track('app_open')
    // Comes last, because the log and the idle check above need the time of the previous activity.
    lastActivity = clock.now()
  }

  async function init(): Promise<void> {
    if (isStarted()) return log.warn('⚠️ 全局事件追踪器已经初始化，跳过重复初始化')
    log.info('🚀 开始初始化全局事件追踪器...')
    // While the host is being asked the tracker has not started, so events tracked meanwhile still
    // join the waiting ones.
    if (host.kind === 'desktop')
      version = await host.request('get-os-version').then(
        (system) => system.version,
        () => version,
      )
    // From here on isStarted holds, and with it flush sends and events get a device id.
    sessionId = random.uuid()
    endings = [
      repeat(clock, FLUSH_INTERVAL, () => void flush()),
      repeat(clock, IDLE_CHECK_INTERVAL, noteIdle),
      window.listen('activity', () => (lastActivity = clock.now())),
      window.listen('unload', () => void flush()),
      window.listen('hidden', onHidden),
      window.listen('visible', onVisible),
    ]
    if (queue.length > 0) log.info(`📦 处理待处理队列中的 ${queue.length} 个事件`)
    // Waiting events were described with the provisional version. Only that is corrected; their
    // session and device ids stay empty.
    queue = queue.map((event) => ({ ...event, version }))
    const place = placeOf(environment)
    log.info('✅ 全局事件追踪器已初始化', { deviceId: deviceId(), sessionId, ...place, version })
    await flush()
  }

  return {
    track,
    flush,
    init,
    destroy() {
      // Emptying the list means that a second destroy ends nothing twice. The flush must come
      // before the id is cleared, since it sends nothing without one; it takes the queue before it
      // first waits.
      endings.splice(0).forEach((end) => end())
      void flush()
      sessionId = ''
    },
    get isInitialized() {
      return isStarted()
    },
    get sessionId() {
      return sessionId
    },
    get deviceId() {
      return deviceId()
    },
    get queueLength() {
      return isStarted() ? queue.length : 0
    },
    get pendingQueueLength() {
      return isStarted() ? 0 : queue.length
    },
  }
}

/** Where the client runs, in the words of the analytics service. */
function placeOf({ host, userAgent }: ClientEnvironment): { platform: string; channel: string } {
  // The first matching pattern wins, so the order of a list matters.
  const find = (places: [RegExp, string][], otherwise: string) =>
    places.find(([sign]) => sign.test(userAgent))?.[1] ?? otherwise
  // A browser is asked only about phones: one on a Mac matches neither pattern and counts as
  // "Web", while the desktop client there counts as "mac".
  if (host.kind === 'browser') {
    const phones: [RegExp, string][] = [
      [/android/i, 'Android'],
      [/iphone|ipad|ipod/i, 'iOS'],
    ]
    return { channel: 'web', platform: find(phones, 'Web') }
  }
  const systems: [RegExp, string][] = [
    [/macintosh|mac os x/i, 'mac'],
    [/windows|win32|win64/i, 'windows'],
    [/linux/i, 'linux'],
  ]
  return { channel: 'desktop', platform: find(systems, 'desktop') }
}
