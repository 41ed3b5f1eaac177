/*
 * Checks server-sent messages on two levels. The parser gets plain text and its messages are
 * compared. For the whole path, `stream` builds an answer from raw bytes, and `read` signs in,
 * opens an event source on a simulated browser and service, and gathers messages and failures
 * while the simulated clock runs. The tests then look at what `read` collected, at the state of
 * the source and at the first request the service got.
 */
import { expect, test } from 'vitest'
import { createServices } from '../services'
import { ScriptedService, SimulatedBrowser, SimulatedClock, createTestPage, testAuth } from '../testing'
import type { SseMessage, StreamFailure } from './eventStream'
import { createSseParser } from './sseParser'

test.each([
  ['two lines of data', 'data: a\ndata:b\n\n', [{ data: 'a\nb', type: 'message', lastEventId: null }]],
  ['one blank that belongs to the text', 'data:  a \n\n', [{ data: ' a ' }]],
  [
    'line ends of all kinds',
    'event: x\r\nid: 7\r\ndata: a\r\n\r\ndata: b\r\r',
    [{ type: 'x', lastEventId: '7' }, { data: 'b' }],
  ],
  ['comments and frames without data', ': alive\n\nevent: x\nid: 1\n\nretry: 5\n\n', []],
  ['a message that is not finished', 'data: a', []],
])('%s', (_what, text, expected) => {
  // Each text goes in whole and then one character at a time. The second pass splits even a `\r\n`
  // between two calls, so the parser has to remember where it stopped.
  for (const pieces of [[text], [...text]]) {
    const messages: SseMessage[] = []
    const parse = createSseParser((message) => messages.push(message))
    pieces.forEach(parse)
    expect(messages).toMatchObject(expected)
    expect(messages).toHaveLength(expected.length)
  }
})

const stream = (pieces: Uint8Array[], isOpen = false) =>
  new Response(
    new ReadableStream({
      // With `isOpen` the body is never closed, so the reader goes on waiting after the last
      // piece. Otherwise the reader meets the end, which counts as a failure unless the source was
      // closed first.
      start(controller) {
        pieces.forEach((piece) => controller.enqueue(piece))
        if (!isOpen) controller.close()
      },
    }),
    { headers: { 'content-type': 'text/event-stream' } },
  )

/** Opens a stream on a service that answers so, and tells what arrived. */
async function read(answer: Response, closeAfter = Infinity) {
  const clock = new SimulatedClock()
  const service = new ScriptedService({ '/api/v1/search': () => answer })
  const { ApiClient, authSession } = createServices(
    new SimulatedBrowser({ clock, fetch: service.fetch }).openWindow(),
    createTestPage(),
  )
  // Comes before the source is made, because the request is expected to carry the token from this
  // sign-in.
  authSession.applyAuth(testAuth())
  const texts: string[] = []
  const failures: StreamFailure[] = []
  const source = ApiClient.createEventSource('search', { query: 'tea' })
  source.addEventListener('message', ({ data }) => {
    // `push` returns the new length, so a `closeAfter` of 1 closes the source inside the listener
    // for the first message. `Infinity` is never reached.
    if (texts.push(data) === closeAfter) source.close()
  })
  source.addEventListener('error', (failure) => failures.push(failure))
  await clock.advance(1000)
  return { texts, failures, source, request: service.requests[0]! }
}

test('a character that the network cut in two arrives whole', async () => {
  const bytes = new TextEncoder().encode('data: 茶\n\n')
  // "data: " takes 6 bytes and 茶 takes 3, so the cut at 7 leaves one byte of the character in the
  // first piece and two in the second. The stream stays open, or `readyState` would be 2 by the
  // time it is checked.
  const { texts, source, request } = await read(stream([bytes.slice(0, 7), bytes.slice(7)], true))
  expect(texts).toEqual(['茶'])
  expect(source.readyState).toBe(1)
  expect(request).toMatchObject({ method: 'POST', headers: { authorization: 'Bearer access 1' } })
  expect(request.parameters).toMatchObject({ query: 'tea' })
})

test('whoever closes a stream hears nothing more, and an end that comes by itself is a failure', async () => {
  const bytes = new TextEncoder().encode('data: last\n\n')
  expect((await read(stream([bytes]), 1)).failures).toEqual([])
  const { failures } = await read(stream([bytes]))
  // `toEqual` also rules out a `code` or `status` with a value: a connection that merely ends has
  // neither.
  expect(failures).toEqual([{ message: 'SSE stream closed before a terminal event' }])
})

test.each([
  ['an envelope', Response.json({ code: -33, message: 'Off' }), { code: -33, message: 'Off' }],
  ['an error status', Response.json({ code: -10 }, { status: 401 }), { code: -10, status: 401 }],
  ['a page', new Response('<p>', { status: 502 }), { message: 'Failed to connect', status: 502 }],
])('%s instead of a stream is its failure', async (_what, answer, expected) => {
  // The array around the matcher demands exactly one failure. For the page, which isn't JSON, the
  // default message stands beside the HTTP status.
  expect((await read(answer)).failures).toEqual([expect.objectContaining(expected)])
})
