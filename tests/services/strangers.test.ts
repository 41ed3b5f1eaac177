/*
 * Tries the `fetch` that `keepTokensFromStrangers` wraps against real local services on real
 * ports. Each test opens pages over a small storage in memory and sends requests while the service
 * is stopped, replaced or started again. A request that the guard holds back rejects, so the tests
 * tell it from an answer by the error, and by what the other side has heard. Pages that share a
 * storage stand for one browser, and a new call of `openPage` stands for loading the page again.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import type { ServerAuth } from '@common/service/answer'
import { TOKEN_PROOF_PATH } from '@common/service/tokenProof'
import { keepTokensFromStrangers, ServiceIsGone } from '../../web/services/api/tokenGuard'
import { startTestService } from '../support/service'

const ANA = 'ana@example.org'

/** What the pages of a browser share. With tokens, somebody is signed in there. */
function browserStorage(tokens?: ServerAuth) {
  // Without tokens the `&&` gives `undefined`, and `new Map(undefined)` is an empty map.
  const stored = new Map(tokens && [['kovra_auth', JSON.stringify(tokens)]])
  return {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => void stored.set(key, value),
  }
}

/** A page that was just loaded. */
const openPage = (storage = browserStorage()) => keepTokensFromStrangers(fetch, { storage })

test('whoever takes the port of the service gets no token and no picture, though it asks the true one for its answers', async () => {
  // Both services of this test work on this folder, which is what makes the second one the same
  // service at another address.
  const folder = await mkdtemp(join(tmpdir(), 'kovra-service-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const first = await startTestService({ folder })
  await first.addAccount({ email: ANA })
  const tokens = await first.signIn(ANA)
  const { access_token, refresh_token } = tokens
  const { address } = first

  const storage = browserStorage()
  // Loaded while the storage was still empty, so this page can learn of the tokens only by reading
  // the storage later.
  const openBeforeSignIn = openPage(storage)
  storage.setItem('kovra_auth', JSON.stringify(tokens))
  // Can be reassigned because the three senders below read it at each call. The loop further down
  // puts other pages in its place, and the last of them stays for the rest of the test.
  let page = openPage(storage)
  const sendToken = (to = address) =>
    page(`${to}/api/v1/user/me`, { headers: { Authorization: `Bearer ${access_token}` } })
  const renew = () =>
    page(`${address}/api/v2/auth/refresh`, { method: 'POST', body: JSON.stringify({ refresh_token }) })
  const sendPicture = () => page(`${address}/upload`, { method: 'POST', body: 'a picture' })
  // The true service answers this page once before it ends, so the page has already met it when
  // the stranger takes over.
  expect((await sendToken()).status).toBe(200)
  await first.close()

  let trueAddress = ''
  // Holds the paths without their query: `/a?b=1` is kept as `/a`. The last check compares them
  // all, so one request with a token or a picture would show up there.
  const heard: string[] = []
  // Once `trueAddress` is set, it fetches the same path and query from the true service and hands
  // on the text. Until then it gives a plain answer of its own that looks like success.
  const stranger = createServer(async (request, response) => {
    heard.push(request.url!.split('?')[0]!)
    const answer = trueAddress && (await fetch(trueAddress + request.url).then((answer) => answer.text()))
    response.end(answer || '{"code":0,"message":"","data":{}}')
  })
  onTestFinished(() => void stranger.close())
  // The port is free only because the first service was closed above.
  await new Promise<void>((resolve) => stranger.listen(Number(new URL(address).port), '127.0.0.1', resolve))
  // A `TypeError` is what `fetch` itself rejects with when the network fails, so callers meet a
  // kind of error that they know.
  await expect(sendToken()).rejects.toThrow(TypeError)
  for (page of [openBeforeSignIn, openPage(storage)])
    for (const send of [sendToken, renew, sendPicture]) await expect(send()).rejects.toThrow(TypeError)

  const second = await startTestService({ folder })
  onTestFinished(() => second.close())
  trueAddress = second.address
  // The stranger still holds the former port, so the second service has to be elsewhere.
  expect(trueAddress).not.toBe(address)
  await expect(sendToken()).rejects.toThrow(TypeError)
  await expect(renew()).rejects.toThrow(TypeError)
  // The leave to upload was given before, and leads to the former port.
  expect((await sendToken(trueAddress)).status).toBe(200)
  await expect(sendPicture()).rejects.toThrow(TypeError)
  // A starting service asks there for its owner.
  expect(new Set(heard)).toEqual(new Set([TOKEN_PROOF_PATH, '/_owner']))
})

test('whoever takes the port gets no password either, and a service that was set up anew does from a page that is loaded anew', async () => {
  const first = await startTestService()
  const { port } = new URL(first.address)
  // Takes the page as a parameter, so that the same sign-in can be sent from the old page and, at
  // the end, from a new one.
  const signInOn = (page: typeof fetch) => () =>
    page(`${first.address}/api/v2/user/web/login_by_email`, { method: 'POST', body: '{"password":"secret"}' })
  const signIn = signInOn(openPage())
  expect((await signIn()).status).toBe(200)
  await first.close()

  // Takes the very port that the first one had, so the address in `signInOn` now leads to this
  // service.
  const second = await startTestService({ port: Number(port) })
  onTestFinished(() => second.close())
  // Clears what came in while it started. The empty list below then shows that no sign-in arrived,
  // not even one that was refused.
  await second.forgetRequests()
  // The first one may still take the connection to the service that has ended.
  for (const _ of [1, 2, 3]) await expect(signIn()).rejects.toThrow(ServiceIsGone)
  expect(await second.requests()).toEqual([])
  expect((await signInOn(openPage())()).status).toBe(200)
})

test('a device that was signed out elsewhere hears so from the service that it trusts', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'kovra-service-'))
  // Replaced halfway. `ask` and the cleanup read the variable when they run, and so reach the
  // service of that moment.
  let service = await startTestService({ folder })
  onTestFinished(async () => {
    await service.close()
    await rm(folder, { recursive: true })
  })
  await service.addAccount({ email: ANA })
  const tokens = await service.signIn(ANA)
  const page = openPage(browserStorage(tokens))
  const ask = () =>
    page(`${service.address}/api/v1/user/me`, {
      headers: { Authorization: `Bearer ${tokens.access_token}` },
    })
  expect((await ask()).status).toBe(200)
  // Goes straight to the service and not through the page, so the page isn't told of the sign-out.
  // The checks after it look at the HTTP status only.
  await service.call('POST', '/api/v2/auth/logout', { refresh_token: tokens.refresh_token })
  expect((await ask()).status).toBe(200)

  await service.close()
  // The same folder lets it go on as the same service, and `ask` takes up its new address by
  // itself.
  service = await startTestService({ folder })
  // The first one may still take the connection to the service that has ended.
  expect((await ask().catch(ask)).status).toBe(200)
})

test('signed requests and uploads reach the service, however long ago it showed that it is ours', async () => {
  const service = await startTestService()
  onTestFinished(() => service.close())
  await service.addAccount({ email: ANA })
  const { access_token } = await service.signIn(ANA)
  const page = openPage()
  const ask = async (path: string, headers: Record<string, string>) =>
    (await page(service.address + path, { headers })).status
  expect(await ask('/api/v1/user/me', { Authorization: `Bearer ${access_token}` })).toBe(200)
  // Here `Authorization` holds a signature and no session token. The token goes in a header of its
  // own, or is left out.
  const signed = { Authorization: 'Bearer signature', AppID: '1' }
  expect(await ask('/api/v1/user/me', { ...signed, token: access_token })).toBe(200)
  expect(await ask('/api/v1/user/me', signed)).toBe(200)
  // Any status will do: the point is that an answer came back and the page didn't reject the
  // request.
  for (const path of ['/objects/video.mp4', '/support-files/picture.png'])
    expect(await ask(path, { Authorization: 'Bearer leave' })).toBeGreaterThan(0)
})

test('a sign-out while the service shows that it is ours leaves nothing behind', async () => {
  const service = await startTestService()
  onTestFinished(() => service.close())
  await service.addAccount({ email: ANA })
  const storage = browserStorage(await service.signIn(ANA))
  // Clears the session after each answer has arrived but before the guard gets to see it. The
  // sign-out thus falls between the question to the service and whatever the guard would store.
  const signOutMeanwhile: typeof fetch = async (address, options) => {
    const answer = await fetch(address, options)
    storage.setItem('kovra_auth', '')
    return answer
  }
  await keepTokensFromStrangers(signOutMeanwhile, { storage })(`${service.address}/api/v1/user/me`)
  // `null` means that no proof was ever written under this key.
  expect(storage.getItem('kovra_auth_proof')).toBeNull()
})
