/*
 * The API object runs against a scripted service inside a simulated browser. Before each test new
 * page services are put in place; a test then calls agentResponsesApi and looks at the recorded
 * request or at the outcome. The upload test installs services with a fetch of its own.
 */
import { beforeEach, expect, test } from 'vitest'
import { authSession, createServices, usePageServices } from '@web/services'
import { ScriptedService, SimulatedBrowser, createTestPage, testAuth } from '@web/services/testing'
import { agentErrorCode } from './agentErrors'
import { agentResponsesApi } from './agentResponsesApi'

/**
 * Made anew before each test, so requests and endpoints do not carry over.
 */
let service: ScriptedService
/**
 * Looks the request up at each call, so it must be called after the request in question was made.
 */
const lastRequest = () => service.requests.at(-1)!

beforeEach(() => {
  service = new ScriptedService()
  usePageServices(
    createServices(new SimulatedBrowser({ fetch: service.fetch }).openWindow(), createTestPage({})),
  )
})

test('a question to the agent carries one id, and goes on in the background unless told otherwise', async () => {
  const question = { input: 'Tea?', metadata: { client_message_id: 'from the message' } }
  await agentResponsesApi.createResponse(question)
  expect(lastRequest().headers['x-client-request-id']).toBe('from the message')
  expect(lastRequest().parameters).toMatchObject({ input: 'Tea?', background: true })
  // The same question with both an id in its metadata and a header: the header has to win, and an
  // explicit false has to survive the default of true.
  await agentResponsesApi.createResponse(
    { ...question, background: false },
    { 'X-Client-Request-Id': 'given' },
  )
  expect(lastRequest().headers['x-client-request-id']).toBe('given')
  expect(lastRequest().parameters.background).toBe(false)
})

test('an upload sends the signed parameters before the file', async () => {
  let sent: FormData | undefined
  const environment = new SimulatedBrowser().openWindow()
  // Keeps the form that would have gone out, so that its parts can be examined.
  environment.fetch = async (_address, options) => {
    sent = options?.body as FormData
    return Response.json({ code: 0, data: { file_id: 'f1' } })
  }
  usePageServices(createServices(environment, createTestPage()))
  const outcome = await agentResponsesApi.uploadAgentFile(new Blob(['picture']), 'tea.png')
  expect(outcome).toMatchObject({ kind: 'done', data: { file_id: 'f1' } })
  // A form keeps its entries in the order they were added. Looking at the last two leaves room for
  // other parameters before them.
  expect([...sent!.keys()].slice(-2)).toEqual(['sign', 'file'])
  expect((sent!.get('file') as File).name).toBe('tea.png')
})

test('files of other hosts are loaded without the token', async () => {
  authSession.applyAuth({ access_token: 'secret' })
  // Turns a rejection into its text, so that a failed load can be compared like a result.
  const load = (address: string) => agentResponsesApi.fetchAgentFileContent(address).catch(String)
  expect(await load('/files/1')).toBe('Error: agent file content 404')
  expect(lastRequest()).toMatchObject({ path: '/files/1', headers: { authorization: 'Bearer secret' } })
  // Without the leading slash the address goes below the API's base path; with it, as above, it
  // replaces that path.
  await load('files/1')
  expect(lastRequest().path).toBe('/api/v1/files/1')
  await load('https://elsewhere.example/1')
  expect(lastRequest().headers).not.toHaveProperty('authorization')
})

// Each row holds an answer, the expected kind and the expected code. The page in the last row has
// status 200 but is no JSON, and its code comes from the fallback in agentErrorCode. A response
// body can be read only once, so each row serves a single request.
test.each([
  ['a response', Response.json({ id: 'r1' }), 'done', ''],
  ['an error body', Response.json({ error: { code: 'not_found' } }, { status: 404 }), 'failed', 'not_found'],
  ['an envelope', Response.json({ code: 1, error: { error_code: 'ai_disabled' } }), 'refused', 'ai_disabled'],
  ["a proxy's page", new Response('<p>Sign in</p>'), 'failed', 'upstream_unavailable'],
])('reading a response tells %s from the other answers', async (_, answer, kind, code) => {
  service.endpoints['/api/v1/agent/responses/r1'] = () => answer
  const outcome = await agentResponsesApi.getResponse('r1')
  expect([outcome.kind, agentErrorCode(outcome)]).toEqual([kind, code])
})

test('a stream whose token is rejected is opened once more, with a new one', async () => {
  authSession.applyAuth(testAuth())
  service.endpoints['/api/v2/auth/refresh'] = () => ({
    code: 0,
    data: { auth: testAuth({ access_token: 'access 2', refresh_token: 'refresh 2' }) },
  })
  // Only the refreshed token gets the stream. The blank line after "data: tea" ends the event;
  // without it no message would be delivered.
  service.endpoints['/api/v1/agent/responses/r1'] = ({ headers }) =>
    headers.authorization === 'Bearer access 2'
      ? new Response('data: tea\n\n', { headers: { 'content-type': 'text/event-stream' } })
      : { code: -11 }
  const stream = agentResponsesApi.streamResponse('r1')
  // Settles on whichever comes first, a message or an error, so a failed reopening fails the test
  // with its cause.
  const first = await new Promise((resolve, reject) =>
    Object.assign(stream, { onmessage: resolve, onerror: reject }),
  )
  // Closed before the check, so a failed expectation does not leave the stream open.
  stream.close()
  expect(first).toMatchObject({ data: 'tea' })
})
