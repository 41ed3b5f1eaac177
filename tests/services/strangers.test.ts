import { mkdtemp, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { TOKEN_PROOF_PATH } from '@common/service/tokenProof'
import { keepTokensFromStrangers } from '../../web/services/api/tokenGuard'
import { startTestService } from '../support/service'

const ANA = 'ana@example.org'

test('whoever takes the port of the service gets no token, though it asks the true one for its answers', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'kovra-service-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const first = await startTestService({ folder })
  await first.addAccount({ email: ANA })
  const { access_token, refresh_token } = await first.signIn(ANA)
  const { address } = first

  let now = 0
  const guarded = keepTokensFromStrangers(fetch, () => now)
  const sendToken = () =>
    guarded(`${address}/api/v1/user/me`, { headers: { Authorization: `Bearer ${access_token}` } })
  const renew = () =>
    guarded(`${address}/api/v2/auth/refresh`, { method: 'POST', body: JSON.stringify({ refresh_token }) })
  expect((await sendToken()).status).toBe(200)
  await first.close()

  let trueAddress = ''
  const heard: string[] = []
  const stranger = createServer(async (request, response) => {
    heard.push(request.url!.split('?')[0]!)
    const answer = trueAddress && (await fetch(trueAddress + request.url).then((answer) => answer.text()))
    response.end(answer || '{"code":0,"message":"","data":{}}')
  })
  onTestFinished(() => void stranger.close())
  await new Promise<void>((resolve) => stranger.listen(Number(new URL(address).port), '127.0.0.1', resolve))
  now += 60_000
  await expect(sendToken()).rejects.toThrow(TypeError)

  const second = await startTestService({ folder })
  onTestFinished(() => second.close())
  trueAddress = second.address
  expect(trueAddress).not.toBe(address)
  await expect(sendToken()).rejects.toThrow(TypeError)
  await expect(renew()).rejects.toThrow(TypeError)
  // A starting service asks there for its owner.
  expect(new Set(heard)).toEqual(new Set([TOKEN_PROOF_PATH, '/_owner']))
})

test('a device that was signed out elsewhere hears so from the service that it trusts', async () => {
  const service = await startTestService()
  onTestFinished(() => service.close())
  await service.addAccount({ email: ANA })
  const { access_token, refresh_token } = await service.signIn(ANA)
  let now = 0
  const guarded = keepTokensFromStrangers(fetch, () => (now += 60_000))
  const ask = () =>
    guarded(`${service.address}/api/v1/user/me`, { headers: { Authorization: `Bearer ${access_token}` } })
  expect((await ask()).status).toBe(200)
  await service.call('POST', '/api/v2/auth/logout', { refresh_token })
  expect((await ask()).status).toBe(200)
})

test('signed requests and uploads reach the service, however long ago it showed that it is ours', async () => {
  const service = await startTestService()
  onTestFinished(() => service.close())
  await service.addAccount({ email: ANA })
  const { access_token } = await service.signIn(ANA)
  let now = 0
  const guarded = keepTokensFromStrangers(fetch, () => (now += 60_000))
  const ask = async (path: string, headers: Record<string, string>) =>
    (await guarded(service.address + path, { headers })).status
  expect(await ask('/api/v1/user/me', { Authorization: `Bearer ${access_token}` })).toBe(200)
  const signed = { Authorization: 'Bearer signature', AppID: '1' }
  expect(await ask('/api/v1/user/me', { ...signed, token: access_token })).toBe(200)
  expect(await ask('/api/v1/user/me', signed)).toBe(200)
  for (const path of ['/objects/video.mp4', '/support-files/picture.png'])
    expect(await ask(path, { Authorization: 'Bearer leave' })).toBeGreaterThan(0)
})
