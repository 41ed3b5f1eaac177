import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startDesktop, type TestDesktop } from '../support/desktop'
import type { Page } from '../support/webDriver'

let desktop: TestDesktop
let page: Page
/** A site that is not ours, and what was asked of it. */
let outside: Server
let outsideAddress: string
const visits: string[] = []

beforeAll(async () => {
  outside = createServer((request, response) => {
    visits.push(request.url ?? '')
    response.writeHead(200, { 'content-type': 'text/html', 'access-control-allow-origin': '*' }).end('hello')
  }).listen(0, '127.0.0.1')
  desktop = await startDesktop()
  outsideAddress = `http://127.0.0.1:${(outside.address() as AddressInfo).port}/`
  page = await desktop.page()
})
afterAll(async () => {
  outside?.close()
  await desktop?.stop()
})

test('a page has no road to Node.js, nor to the handlers of its bridge', async () => {
  const found = await page.run(() => ({
    // Proves that we look from where the page's own scripts run.
    isPageWorld: '__vue_app__' in document.querySelector('#app')!,
    globals: ['require', 'process', 'module', 'kovraSetup', 'kovraReceive'].filter((name) => name in window),
    handlers: Object.keys(
      (window as { webkit?: { messageHandlers?: object } }).webkit?.messageHandlers ?? {},
    ),
  }))
  expect(found).toEqual({ isPageWorld: true, globals: [], handlers: [] })
  await expect(page.askHost('no-such-channel')).rejects.toThrow('no answer')
})

test('a page reads no file but its own', async () => {
  const read = (address: string) =>
    page.run(
      (address) =>
        fetch(address).then(
          ({ status }) => status,
          () => 'refused',
        ),
      address,
    )
  expect(await read('kovra://./index.html')).toBe(200)
  for (const address of [
    'file:///etc/passwd',
    'item:///etc/passwd',
    'item://given/00000000-0000-0000-0000-000000000000/passwd',
    'kovra://./../../package.json',
    'kovra://./%2e%2e/%2e%2e/package.json',
  ])
    expect([address, await read(address)]).not.toEqual([address, 200])
})

test('a frame of another origin gets no bridge, and no answer from that of its page', async () => {
  await page.run(async () => {
    const frame = document.createElement('iframe')
    // Without `allow-same-origin` its content belongs to no origin at all.
    frame.sandbox.add('allow-scripts')
    frame.srcdoc = '<p>foreign</p>'
    const loaded = new Promise((resolve) => frame.addEventListener('load', resolve))
    document.body.append(frame)
    await loaded
  })
  const frame = page.frame('iframe')
  const found = await frame.run(() => ({
    text: document.body.innerText,
    isCutOff: (() => {
      try {
        return !window.parent.document
      } catch {
        return true
      }
    })(),
    handlers: Object.keys(
      (window as { webkit?: { messageHandlers?: object } }).webkit?.messageHandlers ?? {},
    ),
    hello: (() => {
      let answers = 0
      document.addEventListener('kovra:from-bridge', () => answers++)
      document.dispatchEvent(new CustomEvent('kovra:to-bridge', { detail: '{"kind":"hello"}' }))
      return answers
    })(),
  }))
  expect(found).toEqual({ text: 'foreign', isCutOff: true, handlers: [], hello: 0 })
})

test('an outside address loads neither in the window nor in a frame of it', async () => {
  // A file of ours without a policy of its own: what stops the frame is the desktop program alone.
  await page.run(() => window.location.assign('kovra://./licences/barlow-font.txt'))
  await expect.poll(() => page.address()).toContain('barlow-font.txt')
  const opened = await page.run((address) => {
    const frame = document.createElement('iframe')
    frame.src = `${address}frame`
    document.body.append(frame)
    window.location.assign(`${address}window`)
    return window.open(`${address}opened`)
  }, outsideAddress)
  expect(opened).toBeNull()
  // A request that may go out, sent after those that may not: when it has arrived, they would have too.
  await page.run((address) => fetch(`${address}allowed`).then(() => null), outsideAddress)
  expect(visits).toEqual(['/allowed'])
  expect(await page.address()).toContain('barlow-font.txt')
})
