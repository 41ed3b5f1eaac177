/*
 * Drives the event tracker through a simulated window, clock and service, and judges it by the
 * reports that reach the scripted endpoint. Each test starts with a fresh tracker that has not
 * been initialised, so a test decides itself when the session begins. Time moves only through the
 * simulated clock, which is how the tests tell a burst timer from an immediate send.
 */
import { beforeEach, expect, test } from 'vitest'
import { createSign } from '../api/signedApiClient'
import { createServices, type Services } from '../services'
import {
  ScriptedService,
  SimulatedBrowser,
  SimulatedClock,
  createTestPage,
  testConfiguration,
  type SimulatedWindow,
} from '../testing'

const MINUTE = 60_000

interface Report {
  uid?: number
  events: { event_id: string; session_id: string; device_id: string; props: object }[]
}

let clock: SimulatedClock
let service: ScriptedService
let window: SimulatedWindow
let tracker: Services['eventTracker']
const reports = () => service.requests.map(({ parameters }) => parameters as unknown as Report)
const sentIds = () => reports().map(({ events }) => events.map(({ event_id }) => event_id).join(' '))

beforeEach(() => {
  clock = new SimulatedClock()
  service = new ScriptedService({ '/api/v1/event/report': () => ({ code: 0 }) })
  const configuration = testConfiguration({
    analytics: { address: 'https://count.example', signingKey: 'key' },
  })
  window = new SimulatedBrowser({ clock, fetch: service.fetch, configuration }).openWindow()
  tracker = createServices(window, createTestPage({ id: 7 })).eventTracker
})

test('events of one burst go together, signed, and a full batch or an urgent event at once', async () => {
  await tracker.init()
  'abcdefghi'.split('').forEach((id) => tracker.track(id))
  // Nine events stay below the full batch of ten, so they leave through the 50 ms burst timer,
  // which 60 ms covers.
  await clock.advance(60)
  'abcdefghij'.split('').forEach((id) => tracker.track(id))
  tracker.track('k')
  tracker.track('urgent', {}, true)
  // No time needs to pass: the tenth event filled the batch, and the urgent one took the waiting
  // "k" with it.
  await clock.advance(0)
  expect(sentIds()).toEqual(['a b c d e f g h i', 'a b c d e f g h i j', 'k urgent'])
  const [{ parameters, headers }] = service.requests as [(typeof service.requests)[number]]
  expect(headers).toMatchObject({ appid: '1000', authorization: `Bearer ${createSign(parameters, 'key')}` })
  expect(parameters.uid).toBe(7)
})

test('events from before the start are sent with it', async () => {
  tracker.track('early')
  await clock.advance(MINUTE)
  expect(reports()).toEqual([])
  await tracker.init()
  // An event is described when it is tracked, so it keeps the empty ids from before the start.
  expect(reports()[0]!.events).toMatchObject([{ event_id: 'early', session_id: '', device_id: '' }])
})

test('who comes back after half an hour begins a new session', async () => {
  await tracker.init()
  tracker.track('before')
  window.signal('hidden')
  await clock.advance(31 * MINUTE)
  window.signal('visible')
  // "app_open" is not urgent and waits for the burst timer.
  await clock.advance(60)
  const [before, opened] = reports().map(({ events }) => events[0]!)
  expect(opened).toMatchObject({ event_id: 'app_open' })
  expect(opened!.session_id).not.toBe(before!.session_id)
})
