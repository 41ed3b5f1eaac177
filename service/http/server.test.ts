import { expect, test } from 'vitest'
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
  const server = createHttpServer(
    async () => ({ status: 200, headers: {}, body: video() }),
    () => ({ host, pageOrigins: new Set() }),
  )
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
