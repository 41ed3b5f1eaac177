/*
 * Checks which outcome `SignedApiClient` makes of each kind of HTTP response, with a scripted
 * service in place of the network.
 */
import { expect, test } from 'vitest'
import { ScriptedService, SimulatedBrowser } from '../testing'
import { SignedApiClient } from './signedApiClient'

// Each answer is a function, so its `Response` is made on demand. The bare result has no `code`
// and still counts as done. The page comes with status 200, so only its body shows that something
// else answered.
test.each<[string, () => Response, object]>([
  ['its data', () => Response.json({ code: 0, data: [1] }), { kind: 'done', data: [1] }],
  ['a bare result', () => Response.json({ ticket: 7 }), { kind: 'done', data: { ticket: 7 } }],
  ['a refusal', () => Response.json({ code: 5, message: 'full' }), { kind: 'refused', message: 'full' }],
  ['an error', () => new Response('', { status: 500 }), { kind: 'failed', reason: 'bad-status' }],
  // The page on which a hotel's network asks for a room number, say.
  ['a page', () => new Response('<html>'), { kind: 'failed', reason: 'not-the-service' }],
])('a service beside the main one answers with %s', async (_what, answer, outcome) => {
  const { fetch } = new ScriptedService({ '/ticket': answer })
  const client = new SignedApiClient(new SimulatedBrowser({ fetch }).openWindow(), {
    name: 'test',
    baseURL: 'http://127.0.0.1:1',
    signing: { secret: 'key', appId: 1000 },
    getUserId: () => 1,
  })
  // `toMatchObject` compares just the fields named in the table, so an outcome may hold more.
  expect(await client.request('POST', '/ticket', { text: 'help' })).toMatchObject(outcome)
})
