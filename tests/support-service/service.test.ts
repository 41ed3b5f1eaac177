/** The local service as the support service. */
import { createHmac } from 'node:crypto'
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import {
  LOCAL_SUPPORT_KEY,
  type FeedbackTicket,
  type HelpDocument,
  type OssStsCredentials,
} from '@common/service/support'
import { startTestService, type TestService } from '../support/service'

let folder: string
let service: TestService
let users = 0

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kovra-support-'))
  service = await startTestService({ folder })
})
afterAll(async () => {
  await service.close()
  await rm(folder, { recursive: true, force: true })
})

async function ask<Data>(path: string, payload: object, token = '', key = LOCAL_SUPPORT_KEY) {
  const body = JSON.stringify(payload)
  const digest = createHmac('sha256', key).update(Buffer.from(body).toString('base64')).digest('hex')
  const headers = {
    'content-type': 'application/json',
    authorization: `Bearer ${digest}`,
    AppID: '1000',
    token,
  }
  const response = await service.fetch(`/api/v1/sdk/${path}`, { method: 'POST', headers, body })
  return (await response.json()) as { code: number; data: Data }
}

async function addUser() {
  const email = `user${++users}@mail.example`
  const { id } = await service.addAccount({ email })
  const token = (await service.signIn(email)).access_token
  const { data: lent } = await ask<OssStsCredentials>('aliyun/getoss', {}, token)
  return {
    id,
    email,
    token,
    write: (content: string, files: object[] = []) =>
      ask<{ order_no: string }>('feedback/create', { feedback_type: 'bug', content, files }, token),
    async put(random: string, body: string) {
      const headers = { authorization: `Bearer ${lent.security_token}`, 'content-type': 'image/png' }
      const response = await service.fetch(`${lent.host}/1000/20260102/${random}/a.png`, {
        method: 'PUT',
        headers,
        body,
      })
      const { data } = (await response.json()) as { data: { url: string } | null }
      return { status: response.status, file: { file_type: 'image', file_url: data?.url ?? '' } }
    },
  }
}

const read = async (address: string) => (await service.fetch(address)).text()

test('a ticket becomes a file, and the automatic reply says where', async () => {
  const ana = await addUser()
  const { data } = await ana.write('窗口打不开了')
  const { chats } = (await ask<{ detail: FeedbackTicket }>('feedback/detail', data, ana.token)).data.detail
  const outbox = join(folder, 'outbox')
  expect(chats).toMatchObject([{ content: '窗口打不开了' }, { content: expect.stringContaining(outbox) }])
  expect(await readFile(join(outbox, (await readdir(outbox)).at(-1)!), 'utf8')).toContain('窗口打不开了')
})

test('a message that is sent again is stored once, and another one is not taken for it', async () => {
  const [ana, bob] = [await addUser(), await addUser()]
  const log = async (random: string) => ({ ...(await ana.put(random, 'log')).file, file_type: 'log' })
  const { data } = await ana.write('it hangs', [await log('first')])
  expect((await ana.write('it hangs', [await log('second')])).data).toEqual(data)
  for (const content of ['still', 'still', 'now it works', 'still'])
    expect((await ask('feedback/chat', { ...data, content }, ana.token)).code).toBe(0)
  const { chats } = (await ask<{ detail: FeedbackTicket }>('feedback/detail', data, ana.token)).data.detail
  const written = chats!.filter(({ role }) => role === 'user').map(({ content }) => content)
  expect(written).toEqual(['it hangs', 'still', 'now it works', 'still'])
  expect((await bob.write('still')).data).not.toEqual(data)
  expect((await ana.write('still', [(await ana.put('x', 'picture')).file])).data).not.toEqual(data)
})

test("nobody reaches another's ticket or file, whatever uid they sign", async () => {
  const [ana, bob] = [await addUser(), await addUser()]
  const { file } = await ana.put('x', 'hers')
  const forged = { ...(await ana.write('private', [file])).data, uid: ana.id, content: 'hello' }
  for (const token of [bob.token, ''])
    for (const path of ['detail', 'chat', 'solved'])
      expect(await ask(`feedback/${path}`, forged, token)).toMatchObject({
        code: token ? -1 : 401,
        data: null,
      })
  expect((await ask('feedback/list', forged, bob.token)).data).toEqual({ list: [] })
  expect((await ask('feedback/list', {}, ana.token, 'another key')).code).toBe(401)
  expect((await bob.write('stolen', [file])).code).not.toBe(0)
  expect((await ask('feedback/detail', forged, ana.token)).data).toMatchObject({
    detail: { status: 'open', chats: { length: 2 } },
  })
})

test.each([
  ['导出', '<em>导出</em>与导入'],
  ['数据', '保存在哪里'],
  ['离线', '时会怎样'],
  ['export', '<em>Export</em> and import'],
  ['data', 'is stored'],
  ['OFFLINE', 'Working'],
  ['AI', '洞察'],
])('a search for "%s" finds its document first', async (keyword, title) => {
  const { data } = await ask<{ doc_list: HelpDocument[] }>('doc/search', { keyword })
  expect(data.doc_list[0]?.title).toContain(title)
})

test('read marks outlast a restart, and are the same for a second client', async () => {
  const [ana, bob] = [await addUser(), await addUser()]
  await ana.write('<b>first</b>')
  await ana.write('second')
  const list = async () => {
    const { access_token } = await service.signIn(ana.email)
    return (await service.call<{ id: number }[]>('GET', '/api/v1/notification/mine', {}, access_token)).data
  }
  const [second, first] = await list()
  await service.call('POST', `/api/v1/notification/${first!.id}/mark_as_read`, {}, ana.token)
  await service.call('POST', `/api/v1/notification/${second!.id}/mark_as_read`, {}, bob.token)
  await service.close()
  service = await startTestService({ folder })
  expect(await list()).toMatchObject([
    { readed: false },
    { readed: true, content: expect.stringContaining('&lt;b&gt;first') },
  ])
})

test('no object is replaced, credentials expire, and the files of a ticket stay readable', async () => {
  const [ana, bob] = [await addUser(), await addUser()]
  const { file } = await ana.put('same', 'hers')
  expect((await ana.put('same', 'other')).status).toBe(409)
  expect(await read((await bob.put('same', 'his')).file.file_url)).toBe('his')
  const { data } = await ana.write('with a picture', [file])

  await service.advanceClock(3 * 24 * 3600_000)
  expect((await ana.put('late', 'late')).status).toBe(403)
  const { access_token } = await service.signIn(ana.email)
  const { detail } = (await ask<{ detail: FeedbackTicket }>('feedback/detail', data, access_token)).data
  expect(await read(detail.chats![0]!.files![0]!.file_url)).toBe('hers')
})
