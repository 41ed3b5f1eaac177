/*
 * Drives the video uploads through the addresses that a client calls, against a service that is
 * started afresh for each test with one account signed in. Two kinds of leave are in play: opening
 * and completing use the account's token, while the object store takes only the security token
 * that came with the opened upload. The tests follow one upload from its parts to the finished
 * file, and check what a token can't reach.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { ServiceFile, VideoUpload } from '@common/service/records'
import type { Parameters } from '@common/service/signature'
import { startTestService, type TestService } from '../../tests/support/service'

let service: TestService
let token: string

beforeEach(async () => {
  service = await startTestService({ folder: null, port: null })
  await service.addAccount({ email: 'ana@example.com' })
  token = (await service.signIn('ana@example.com')).access_token
})
afterEach(() => service.close())

const uploads = '/api/v1/file/video/uploads'
/**
 * The request_id decides which upload this is: the same one again gives the same upload, another
 * one a new upload.
 */
const open = async (request_id: string) =>
  (
    await service.call<VideoUpload>(
      'POST',
      uploads,
      { request_id, name: 'trip.mov', cover_extension: 'jpg' },
      token,
    )
  ).data
const complete = (id: number, parameters: Parameters = {}) =>
  service.call<{ file: ServiceFile }>('POST', `${uploads}/${id}/complete`, parameters, token)

/** Sends a request to the object store of an upload. */
const store = ({ oss }: VideoUpload, method: string, target: string, body?: Uint8Array<ArrayBuffer>) =>
  service.fetch(`${oss.endpoint}/${target}`, {
    method,
    headers: { authorization: `Bearer ${oss.credentials.security_token}` },
    body,
  })

/**
 * Every byte of a part has the same value, so the joined file shows which part each byte came
 * from.
 */
const part = (size: number, value: number) => new Uint8Array(size).fill(value)

test('a video goes up in parts in any order, and stays one upload when its opening is repeated', async () => {
  const upload = await open('one')
  expect((await open('one')).id).toBe(upload.id)
  const { path, cover_path } = upload.oss
  const { uploadId } = (await (await store(upload, 'POST', `${path}?uploads`)).json()) as { uploadId: string }
  const send = (number: number, size: number) =>
    store(upload, 'PUT', `${path}?uploadId=${uploadId}&partNumber=${number}`, part(size, number))

  // Part 2 is held back: joining must fail with 400 while there is a gap, and completing is
  // refused because no object lies at the path yet.
  await send(3, 40)
  await send(1, 100)
  expect((await store(upload, 'POST', `${path}?uploadId=${uploadId}`)).status).toBe(400)
  expect((await complete(upload.id)).code).toBe(-1)
  await send(2, 100)
  expect((await store(upload, 'POST', `${path}?uploadId=${uploadId}`)).status).toBe(200)
  await store(upload, 'PUT', cover_path, part(10, 9))

  const { file } = (await complete(upload.id, { has_cover: 1 })).data
  // 100 + 100 + 40 bytes. They are no real video: the first box claims 0x01010101 bytes, far past
  // the end, so no length is found, and the upload is completed all the same.
  expect(file).toMatchObject({ name: 'trip.mov', type: 'video', size: 240 })
  // The answer may be lost: the state of the upload tells the same.
  expect((await service.call('GET', `${uploads}/${upload.id}`, {}, token)).data).toEqual({ file })
  // Both ends of a range count, so these are 104 bytes: the last two of part 1, all of part 2 and
  // the first two of part 3.
  const seam = await service.fetch(file.url, { headers: { range: 'bytes=98-201' } })
  expect([...new Uint8Array(await seam.arrayBuffer())]).toEqual([1, 1, ...part(100, 2), 3, 3])
  expect((await (await service.fetch(file.thumbnail_url)).arrayBuffer()).byteLength).toBe(10)
})

test('credentials open their own upload only, and a cancelled one is gone', async () => {
  const [mine, other] = [await open('one'), await open('two')]
  expect((await store(mine, 'PUT', other.oss.path, part(1, 1))).status).toBe(403)
  await service.call('DELETE', `${uploads}/${mine.id}`, {}, token)
  // The token hasn't expired and its signature still fits, but the row that it names is gone.
  expect((await store(mine, 'PUT', mine.oss.path, part(1, 1))).status).toBe(403)
  expect((await complete(mine.id)).code).toBe(-1)
})
