import { createServer, type Server } from 'node:http'
import { type AddressInfo, connect } from 'node:net'
import { expect, onTestFinished, test } from 'vitest'
import { createSharedObject } from '../app/sharedObject'
import { openMemoryDesktop } from '../platform/memory'
import { hostFetch } from './proxy'

async function listen(server: Server): Promise<string> {
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => {
    server.closeAllConnections()
    server.close()
  })
  return `127.0.0.1:${(server.address() as AddressInfo).port}`
}

test('the host takes the proxy of the system, unless the user goes past it', async () => {
  const place = await listen(createServer((_request, response) => response.end('here')))
  const asked: string[] = []
  const proxy = createServer().on('connect', ({ url = '' }, socket) => {
    asked.push(url)
    const way = connect(Number(place.split(':')[1]), '127.0.0.1', () => {
      socket.write('HTTP/1.1 200 OK\r\n\r\n')
      way.pipe(socket).pipe(way)
    })
  })
  const desktop = openMemoryDesktop({ proxy: `http://${await listen(proxy)}` })
  const shared = createSharedObject('linux')
  shared.disableSystemProxy = false
  const answer = await hostFetch('http://elsewhere.example:80/', { desktop, shared })
  expect(Buffer.from(await answer.arrayBuffer()).toString()).toBe('here')
  shared.disableSystemProxy = true
  await hostFetch(`http://${place}/`, { desktop, shared })
  expect(asked).toEqual(['elsewhere.example:80'])
})
