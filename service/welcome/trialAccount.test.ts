/*
 * Tries the trial account from outside, by the requests a client would send to a test service, and
 * checks the encoder of its picture on four pixels.
 */
import { inflateSync } from 'node:zlib'
import { expect, test } from 'vitest'
import type { ServerAuth } from '@common/service/answer'
import type { ServiceMemo } from '@common/service/records'
import { startTestService } from '../../tests/support/service'
import { encodePng } from './png'

test('the account to try opens with its password, and shows tags, a list, a picture and linked memos', async () => {
  const service = await startTestService({ folder: null, port: null, trialIn: 'en' })
  const { email, password } = service.trialAccount!
  // The login wants a solved captcha: its key comes from the service, the solution from the test
  // helper.
  const captcha = await service.call<{ code_key: string }>('GET', '/api/v1/app/captcha')
  const { data } = await service.call<{ auth: ServerAuth }>('POST', '/api/v2/user/web/login_by_email', {
    email,
    password,
    captcha_code_key: captcha.data.code_key,
    captcha_code: await service.captcha(captcha.data.code_key),
  })
  const token = data.auth.access_token
  const memos = (await service.call<ServiceMemo[]>('GET', '/api/v1/memo/updated/', {}, token)).data
  const html = memos.map(({ content }) => content).join()
  for (const part of ['#samples/reading/notes', '<ol', '<ul', '<mark>']) expect(html).toContain(part)
  // Comparing with an empty list makes a failure show the memos that lack the common tag.
  expect(memos.filter(({ content }) => !content.startsWith('<p>#samples/'))).toEqual([])
  expect(memos.filter(({ pin }) => pin > 0)).toHaveLength(1)
  // Memos placed by days ago move with the clock, so those with fixed dates have to make up this
  // number.
  expect(memos.filter(({ created_at }) => created_at.startsWith('2025')).length).toBeGreaterThanOrEqual(40)
  const me = await service.call<{ created_at: string }>('GET', '/api/v1/user/me', {}, token)
  expect(me.data.created_at).toMatch(/^2025-01-01/)

  const [picture] = memos.flatMap(({ files }) => files)
  expect((await service.fetch(picture!.url)).headers.get('content-type')).toBe('image/png')
  // Only a memo with a link holds this part of an address. The memo it leads to is the one with
  // the highlighted sentence.
  const linking = memos.find(({ content }) => content.includes('memo_id='))!
  const { linked_memos } = (await service.call<ServiceMemo>('GET', `/api/v1/memo/${linking.slug}`, {}, token))
    .data
  expect(linked_memos?.[0]?.content).toContain('<mark>')
  await service.close()
}, 20_000)

test('a picture keeps its colours', () => {
  // Differences wrap at 256: below 255 a 10 is stored as 10 - 255 + 256 = 11, and 251 as 252.
  const colours = Uint8Array.from([255, 0, 0, 0, 255, 0, 10, 20, 30, 250, 251, 252])
  const png = Buffer.from(encodePng(2, 2, colours))
  // Skips the four letters of the kind. Before "IEND" lie 8 bytes that aren't data: the checksum
  // of this chunk and the size of the next.
  const data = png.subarray(png.indexOf('IDAT') + 4, png.indexOf('IEND') - 8)
  // Each line begins with its filter, and tells the difference to the line above.
  expect([...inflateSync(data)]).toEqual([2, 255, 0, 0, 0, 255, 0, 2, 11, 20, 30, 250, 252, 252])
})
