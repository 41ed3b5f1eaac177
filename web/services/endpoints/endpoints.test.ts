/*
 * Runs the real services in a simulated browser against a scripted service, made anew for each
 * test, and checks the path that was requested.
 */
import { beforeEach, expect, test } from 'vitest'
import { createServices, type Services } from '../services'
import { ScriptedService, SimulatedBrowser, createTestPage } from '../testing'

let service: ScriptedService
let client: Services
const lastRequest = () => service.requests.at(-1)!

beforeEach(() => {
  service = new ScriptedService()
  client = createServices(new SimulatedBrowser({ fetch: service.fetch }).openWindow(), createTestPage())
})

// The dots may stay: with its slash encoded, "..%2Fuser" is an ordinary segment and no step
// upwards.
test('an id from outside cannot lead to another endpoint', async () => {
  await client.memoMiscApi.fetchMemo('../user/me?x=')
  expect(lastRequest().path).toBe('/api/v1/memo/..%2Fuser%2Fme%3Fx%3D')
})
