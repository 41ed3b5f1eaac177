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

test('a question to the agent carries one id, and goes on in the background unless told otherwise', async () => {
  const { agentResponsesApi } = client
  const question = { input: 'Tea?', metadata: { client_message_id: 'from the message' } }
  await agentResponsesApi.createResponse(question)
  expect(lastRequest().headers['x-client-request-id']).toBe('from the message')
  expect(lastRequest().parameters).toMatchObject({ input: 'Tea?', background: true })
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
  environment.fetch = async (_address, options) => {
    sent = options?.body as FormData
    return Response.json({ code: 0, data: { file_id: 'f1' } })
  }
  const { agentResponsesApi } = createServices(environment, createTestPage())
  const outcome = await agentResponsesApi.uploadAgentFile(new Blob(['picture']), 'tea.png')
  expect(outcome).toMatchObject({ kind: 'done', data: { file_id: 'f1' } })
  expect([...sent!.keys()].slice(-2)).toEqual(['sign', 'file'])
  expect((sent!.get('file') as File).name).toBe('tea.png')
})

test('files of other hosts are loaded without the token', async () => {
  client.authSession.applyAuth({ access_token: 'secret' })
  const load = (address: string) => client.agentResponsesApi.fetchAgentFileContent(address).catch(String)
  expect(await load('/files/1')).toBe('Error: agent file content 404')
  expect(lastRequest()).toMatchObject({ path: '/files/1', headers: { authorization: 'Bearer secret' } })
  await load('files/1')
  expect(lastRequest().path).toBe('/api/v1/files/1')
  await load('https://elsewhere.example/1')
  expect(lastRequest().headers).not.toHaveProperty('authorization')
})

test('an id from outside cannot lead to another endpoint', async () => {
  await client.memoMiscApi.fetchMemo('../user/me?x=')
  expect(lastRequest().path).toBe('/api/v1/memo/..%2Fuser%2Fme%3Fx%3D')
})
