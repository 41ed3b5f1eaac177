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
  track(eventId: string, properties?: Properties, immediate?: boolean): void
  init(): Promise<void>
  destroy(): void
}

export function createEventTracker(environment: ClientEnvironment, page: PageState): EventTracker {
  const { configuration, clock, host, log, random, window } = environment
  const { analytics } = configuration
  // Whoever runs a service of their own counts nobody.
  if (!analytics) return { track: () => {}, init: async () => {}, destroy: () => {} }

  const client = new SignedApiClient(environment, {
    name: 'trackEventClient',
    baseURL: analytics.address,
    signing: { secret: analytics.signingKey, appId: APP_ID },
    getUserId: () => page.user()?.id,
  })
  let queue: TrackedEvent[] = []
  let sessionId = ''
  let version = host.kind === 'desktop' ? applicationVersion : '4.0.0'
  let lastActivity = clock.now()
  let burst: TimerHandle | null = null
  let endings: (() => void)[] = []
  const isStarted = () => sessionId !== ''

  function describeEvent(eventId: string, props: Properties): TrackedEvent {
    const user = page.user()
    return {
      app_id: APP_ID,
      device_id: isStarted() ? getDeviceId(environment) : '',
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
    if (burst !== null) clock.clearTimeout(burst)
    burst = null
    if (queue.length === 0 || !isStarted()) return
    const events = queue
    queue = []
    await client.request('POST', '/api/v1/event/report', { request_id: random.uuid(), events })
  }

  function track(eventId: string, properties: Properties = {}, immediate = false): void {
    if (!eventId) return log.warn('❌ 无效的事件ID:', eventId)
    queue.push(describeEvent(eventId, properties))
    // Before the start events wait: nobody knows yet to which session they belong.
    if (!isStarted()) return
    if (immediate || queue.length >= FULL_BATCH) void flush()
    else burst ??= clock.setTimeout(() => void flush(), BURST)
    lastActivity = clock.now()
  }

  function renewSessionWhenIdle(): boolean {
    if (clock.now() - lastActivity <= SESSION_LENGTH) return false
    sessionId = random.uuid()
    return true
  }

  async function init(): Promise<void> {
    if (isStarted()) return
    if (host.kind === 'desktop')
      version = await host.request('get-os-version').then(
        (system) => system.version,
        () => version,
      )
    sessionId = random.uuid()
    endings = [
      repeat(clock, FLUSH_INTERVAL, () => void flush()),
      repeat(clock, IDLE_CHECK_INTERVAL, renewSessionWhenIdle),
      window.listen('activity', () => (lastActivity = clock.now())),
      window.listen('unload', () => void flush()),
      window.listen('hidden', () => void flush()),
      window.listen('visible', () => {
        if (renewSessionWhenIdle()) track('app_open')
        lastActivity = clock.now()
      }),
    ]
    queue = queue.map((event) => ({ ...event, version }))
    await flush()
  }

  return {
    track,
    init,
    destroy() {
      endings.splice(0).forEach((end) => end())
      void flush()
      sessionId = ''
    },
  }
}

/** Where the client runs, in the words of the analytics service. */
function placeOf({ host, userAgent }: ClientEnvironment): { platform: string; channel: string } {
  const find = (places: [RegExp, string][], otherwise: string) =>
    places.find(([sign]) => sign.test(userAgent))?.[1] ?? otherwise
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
