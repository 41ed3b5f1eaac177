import { request } from 'node:http'
import { expect, onTestFinished, test } from 'vitest'
import { startTestService } from '../../tests/support/service'
import { readParameters } from './parameters'
import { createHttpServer, listen } from './server'

const PIECES = 40
const PIECE = new Uint8Array(1024 * 1024)

test('a long video goes out piece by piece, and its source ends with a reader who leaves', async () => {
  const warnings: Error[] = []
  const warn = (warning: Error) => warnings.push(warning)
  process.on('warning', warn)
  let hasEnded = () => {}
  async function* video() {
    try {
      for (let piece = 0; piece < PIECES; piece++) yield PIECE
    } finally {
      hasEnded()
    }
  }
  let host = ''
  const server = createHttpServer({
    answer: async () => ({ status: 200, headers: {}, body: video() }),
    visitors: () => ({ host, pageOrigins: new Set() }),
    roomFor: async () => 0,
  })
  host = `127.0.0.1:${await listen(server, 0)}`

  const whole = await fetch(`http://${host}/`)
  expect((await whole.arrayBuffer()).byteLength).toBe(PIECES * PIECE.length)

  const ended = new Promise<void>((resolve) => (hasEnded = resolve))
  const leaving = new AbortController()
  await fetch(`http://${host}/`, { signal: leaving.signal })
  leaving.abort()
  await ended
  process.off('warning', warn)
  expect(warnings).toEqual([])
  server.closeAllConnections()
  server.close()
})

test('only who has signed in may send a large body, and nobody thousands of fields', async () => {
  const service = await startTestService()
  onTestFinished(() => service.close())
  await service.addAccount({ email: 'ana@example.org' })
  const { access_token } = await service.signIn('ana@example.org')
  const send = async (path: string, type: string, body: string, token = '') => {
    const headers = { 'content-type': type, authorization: `Bearer ${token}` }
    return (await fetch(service.address + path, { method: 'POST', headers, body })).status
  }
  const large = JSON.stringify({ content: 'x'.repeat(PIECE.length) })
  expect(await send('/api/v2/user/login_by_email', 'application/json', large, access_token)).toBe(413)
  expect(await send('/api/v2/memo', 'application/json', large)).toBe(413)
  expect(await send('/api/v2/memo', 'application/json', large, access_token)).not.toBe(413)
  expect(await send('/upload', 'text/plain', large, access_token)).toBe(413)
  const fields = 'a[]=1&'.repeat(10_000)
  expect(await send('/oauth/authorize', 'application/x-www-form-urlencoded', fields)).toBe(400)
})

test('bodies that are too deep or too large are refused, the large ones unread', async () => {
  const service = await startTestService()
  onTestFinished(() => service.close())
  const signIn = `${service.address}/api/v2/user/login_by_email`
  const body = `{"email":${'['.repeat(20_000)}${']'.repeat(20_000)}}`
  const deep = await fetch(signIn, { method: 'POST', headers: { 'content-type': 'application/json' }, body })
  expect(deep.status).toBe(400)

  const announced = request(signIn, { method: 'POST', headers: { 'content-length': 100 * PIECE.length } })
  announced.on('error', () => {}).flushHeaders()
  expect(await new Promise((resolve) => announced.on('response', resolve))).toMatchObject({ statusCode: 413 })
  announced.destroy()
})

test('countless lists are not even read, while a text may hold as many brackets and commas as it likes', () => {
  const read = (json: string) =>
    readParameters(
      {
        method: 'POST',
        url: '/',
        headers: { 'content-type': 'application/json' },
        body: new TextEncoder().encode(json),
      },
      '',
    )
  expect(read(`{"a":[${'[],'.repeat(600_000)}1]}`)).toBeNull()
  const text = '[,{\\"'.repeat(600_000)
  expect(read(`{"a":${JSON.stringify(text)}}`)?.all.a).toBe(text)
})
