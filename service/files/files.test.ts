/*
 * Puts files through a running test service over HTTP: bytes are posted to the store under a
 * signed policy, their path is then registered as a file, and the signed addresses in that answer
 * are fetched and checked. The helpers read the shared service, token and clock at the moment they
 * are called. A test that needs stored data to outlast a restart therefore assigns another service
 * that has a folder, adds its account there and signs in again before it uploads. Whatever service
 * is assigned at the end of a test is the one closed after it.
 */
import { spawnSync } from 'node:child_process'
import { cp, mkdir, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { ServiceFile, ServiceMemo, ServiceTag, UploadSignature } from '@common/service/records'
import { startTestService, type TestService } from '../../tests/support/service'
import { Database } from '../storage/database'
import { schemaSteps } from '../subjects'

let service: TestService
let token: string
/**
 * Milliseconds. Tests move it forward to let policies and addresses expire; it stands still
 * otherwise.
 */
let now: number

beforeEach(async () => {
  now = Date.parse('2027-01-10T08:00:00Z')
  // Timers set through this clock run at once. The two seconds for which a request for a small
  // picture is held come from Node's own timers, so they still pass in real time.
  const clock = { now: () => now, setTimeout: (run: () => void) => void run() }
  service = await startTestService({ folder: null, port: null, clock })
  for (const email of ['ana@example.com', 'eve@example.com']) await service.addAccount({ email })
  token = (await service.signIn('ana@example.com')).access_token
})
afterEach(() => service.close())

const signUpload = async () =>
  (await service.call<UploadSignature>('GET', '/api/v1/file/oss_signature', {}, token)).data

/** Posts a file to the store as clients do. */
async function post(signature: UploadSignature, key: string, file: Blob): Promise<number> {
  const form = new FormData()
  form.append('name', 'photo')
  form.append('key', key)
  form.append('policy', signature.policy)
  form.append('OSSAccessKeyId', signature.accessid)
  form.append('success_action_status', '201')
  form.append('signature', signature.signature)
  form.append('file', file, 'photo.png')
  // The status is handed back unchecked, since some tests expect the store to refuse.
  return (await service.fetch(signature.host, { method: 'POST', body: form })).status
}

async function upload(name: string, file: Blob): Promise<ServiceFile> {
  const signature = await signUpload()
  const path = `${signature.dir}/${name}`
  // Fails here when the bytes weren't stored, before a path with nothing behind it is registered.
  expect(await post(signature, path, file)).toBe(201)
  const parameters = { name, size: file.size, path }
  return (await service.call<ServiceFile>('PUT', '/api/v1/file/', parameters, token)).data
}

// Larger than one stored part, and different everywhere.
const bytes = Uint8Array.from({ length: 2_500_000 }, (_, index) => (index * 7919) % 251)

test('an uploaded picture belongs to its memo and comes back whole or in pieces', async () => {
  const file = await upload('one.png', new Blob([bytes], { type: 'image/png' }))
  expect(file).toMatchObject({ name: 'one.png', type: 'image', size: bytes.length })
  const memo = await service.call<ServiceMemo>(
    'POST',
    '/api/v2/memo',
    { content: '', file_ids: [file.id] },
    token,
  )
  // Compares the signed addresses too. They agree because the end of an address is rounded to the
  // hour and the clock hasn't moved between the two answers.
  expect(memo.data.files).toEqual([file])

  // Clients append a parameter of their own.
  const whole = await service.fetch(`${file.url}&id=${file.id}`)
  expect(whole.headers.get('content-disposition')).toBe('inline')
  expect(whole.headers.get('x-content-type-options')).toBe('nosniff')
  expect(Buffer.from(await whole.arrayBuffer()).equals(bytes)).toBe(true)

  // The ends in this table are exclusive. With parts of 1,048,576 bytes, the first range takes 6
  // bytes from the end of part 0 and 15 from the start of part 1, which shows that pieces are
  // joined properly across a border. The last one lies wholly in the third, shorter part.
  for (const [range, start, end] of [
    ['bytes=1048570-1048590', 1_048_570, 1_048_591],
    ['bytes=-5', bytes.length - 5, bytes.length],
    ['bytes=2400000-', 2_400_000, bytes.length],
  ] as const) {
    const piece = await service.fetch(file.url, { headers: { range } })
    expect(piece.status).toBe(206)
    expect(piece.headers.get('content-range')).toBe(`bytes ${start}-${end - 1}/${bytes.length}`)
    expect(Buffer.from(await piece.arrayBuffer()).equals(bytes.subarray(start, end))).toBe(true)
  }
  // Starts behind the 2,500,000 bytes there are, so nothing is left to send.
  expect((await service.fetch(file.url, { headers: { range: 'bytes=9999999-' } })).status).toBe(416)
})

/** Lying on its side, as phones store what they took upright. */
const photo = async () =>
  new Blob(
    [
      await sharp({ create: { width: 1600, height: 1200, channels: 3, background: '#c04020' } })
        .withMetadata({ orientation: 6 })
        .jpeg()
        .toBuffer(),
    ] as BlobPart[],
    { type: 'image/jpeg' },
  )

/** On a busy machine a small picture takes a while, and whoever asks is sent back for it. */
async function fetchSmall(address: string): Promise<Response> {
  const answer = await service.fetch(address)
  // This ends: each answer raises the count in the address by one, and after 18 returns the
  // service waits for the picture however long it takes.
  return answer.status === 307 ? fetchSmall(answer.headers.get('location')!) : answer
}

async function smallOf({ thumbnail_url }: ServiceFile) {
  // Two requests at once, as when a picture stands in two lists: both must get the same bytes.
  const answers = await Promise.all([fetchSmall(thumbnail_url), fetchSmall(thumbnail_url)])
  const [one, other] = await Promise.all(
    answers.map(async (answer) => Buffer.from(await answer.arrayBuffer())),
  )
  expect(one!.equals(other!)).toBe(true)
  return one!
}

test('lists get a small picture, upright, also of a photo that was cut off', async () => {
  const whole = await photo()
  for (const [name, file] of Object.entries({ whole, cut: whole.slice(0, whole.size >> 1) })) {
    // A slice of a Blob loses its type. It is set again, because the type decides whether the file
    // counts as an image and gets an address for a small picture.
    const { width, height, format } = await sharp(
      await smallOf(await upload(`${name}.jpg`, new Blob([file], { type: whole.type }))),
    ).metadata()
    // Upright, the photo is 1200 by 1600. At a width of 320 its height is 320 * 1600 / 1200 =
    // 426.7, rounded to 427. The name is compared as well, so that a failure tells which of the
    // two it was.
    expect([name, width, height, format]).toEqual([name, 320, 427, 'webp'])
  }
  const { url } = await upload('2.jpg', whole)
  // The signature covers the whole path, so the one for the picture doesn't open its small one.
  expect((await service.fetch(url.replace('?', '/small?'))).status).toBe(403)
})

test('of what is no picture, or far too large, lists get nothing, and the next one is made all the same', async () => {
  // A few bytes that say they are 20,000 pixels wide and high.
  const huge = Buffer.from(await (await photo()).arrayBuffer())
  // In a JPEG, height and width follow five bytes after the start of this marker, two bytes each;
  // 4e20 is 20,000.
  huge.fill('4e204e20', huge.indexOf('ffc0', 'hex') + 5, huge.indexOf('ffc0', 'hex') + 9, 'hex')
  const pictures: Record<string, BlobPart> = {
    'drawing.png':
      '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><rect width="9" height="9"/></svg>',
    'damaged.png': bytes,
    'huge.png': huge,
  }
  for (const [name, content] of Object.entries(pictures)) {
    // All are sent as PNG, whatever they hold, since the service goes by the stated type when it
    // offers a small picture.
    const { thumbnail_url } = await upload(name, new Blob([content], { type: 'image/png' }))
    const { status, headers } = await fetchSmall(thumbnail_url)
    expect([name, status, headers.get('content-type')]).toEqual([name, 415, null])
  }
  // The failures before must not have left the maker unable to work.
  expect((await sharp(await smallOf(await upload('1.jpg', await photo()))).metadata()).width).toBe(320)
})

test('whoever waits for a small picture lets others pass, and one that takes too long is never tried again', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'kovra-files-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const start = async () => {
    await service.close()
    // Fresh modules forget what the service kept in memory, as a new process would. What it still
    // knows afterwards must come from the folder.
    vi.resetModules()
    const { startTestService } = await import('../../tests/support/service')
    service = await startTestService({ folder, port: null })
  }
  await start()
  await service.addAccount({ email: 'ana@example.com' })
  token = (await service.signIn('ana@example.com')).access_token
  // Counting its frames takes many seconds where the memory for them can't grow in its place. This sees to that.
  vi.stubEnv('MALLOC_MMAP_THRESHOLD_', '1000000000')
  onTestFinished(() => void vi.unstubAllEnvs())
  const frame = Buffer.from('21f904000a0000002c0000000001000100000202440100', 'hex')
  const head = Buffer.from('47494638396128002800800000000000ffffff', 'hex')
  // About 23 MB: a million copies of a frame of 23 bytes. The maker's process inherits the
  // environment when it is started, so the variable has to be set before it gets this picture.
  const frames = Buffer.concat([head, ...Array<Buffer>(1_000_000).fill(frame), Buffer.from(';')])
  const { id, thumbnail_url } = await upload('1.gif', new Blob([frames], { type: 'image/gif' }))
  expect((await service.fetch(thumbnail_url)).status).toBe(307)
  expect((await fetchSmall(thumbnail_url)).status).toBe(415)

  await start()
  token = (await service.signIn('ana@example.com')).access_token
  const { data } = await service.call<ServiceFile[]>('GET', '/api/v1/file/', { ids: [id] }, token)
  // Fetched without following returns: the refusal must come with the first answer. Another
  // attempt would take longer than the two seconds and answer 307.
  expect((await service.fetch(data[0]!.thumbnail_url)).status).toBe(415)
}, 120_000)

test('a photo whose maker was killed is made small all the same', async () => {
  const { thumbnail_url } = await upload('1.jpg', await photo())
  const asked = fetchSmall(thumbnail_url)
  // Finds child processes of this one by their command line, which contains the address of the
  // maker's module as an argument.
  const makers = () =>
    spawnSync('pgrep', ['-P', String(process.pid), '-f', 'pictureMaker'], { encoding: 'utf8' }).stdout
  // The output is empty, and so falsy, until a maker runs. The kill happens once, so the second
  // attempt that the maker allows itself can finish.
  for (const id of (await vi.waitUntil(makers)).trim().split('\n')) process.kill(Number(id), 'SIGKILL')
  expect((await asked).status).toBe(200)
})

test('a small picture that is being made while its account is deleted is not kept', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'kovra-files-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  await service.close()
  service = await startTestService({ folder, port: null })
  const account = { email: 'ana@example.com', password: 'secret-1' }
  await service.addAccount(account)
  token = (await service.signIn(account.email)).access_token
  // Large enough to take longer than the password.
  const large = sharp({ create: { width: 7000, height: 5000, channels: 3, background: '#4060d0' } }).png()
  const { thumbnail_url } = await upload(
    '1.png',
    new Blob([(await large.toBuffer()) as BlobPart], { type: 'image/png' }),
  )
  const asked = fetchSmall(thumbnail_url)
  expect((await service.call('POST', '/api/v1/user/destroy', account, token)).code).toBe(0)
  // Its result doesn't matter, but the work must be over before the tables are looked at.
  await asked
  await service.close()
  const database = new Database(join(folder, 'kovra.db'), schemaSteps)
  // Nobody else has uploaded anything here, so both tables must be empty: a small picture stored
  // after the deletion would show up in them.
  expect(database.all('SELECT path FROM objects UNION ALL SELECT content FROM parts')).toEqual([])
  database.close()
  // Closing after each test needs a service that is still open.
  service = await startTestService({ folder: null, port: null })
})

test('once an older backup was put back, new pictures and tags are no others that clients know', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'kovra-files-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const [data, backup] = [join(folder, 'data'), join(folder, 'backup')]
  await mkdir(data)
  await service.close()
  service = await startTestService({ folder: data, port: null })
  await service.addAccount({ email: 'ana@example.com' })
  // Closed first, so that the copy is taken from files that nobody is writing.
  await service.close()
  await cp(data, backup, { recursive: true })

  // Leaves its service open. The caller closes it before the folder is replaced.
  async function addBoth(tag: string) {
    service = await startTestService({ folder: data, port: null })
    token = (await service.signIn('ana@example.com')).access_token
    const picture = await upload('1.png', new Blob([tag], { type: 'image/png' }))
    const pinned = await service.call<ServiceTag>('POST', '/api/v1/tag/pin', { tag }, token)
    return [picture.id, pinned.data.id]
  }
  const [picture, tag] = await addBoth('travel')
  await service.close()
  await rm(data, { recursive: true })
  await cp(backup, data, { recursive: true })
  // The database put back knows nothing of the first picture and tag, so ids that merely counted
  // on from its rows would be given out a second time.
  const [nextPicture, nextTag] = await addBoth('recipes')
  expect(nextPicture).not.toBe(picture)
  expect(nextTag).not.toBe(tag)
})

test('on a system that the library for pictures is not made for, lists get the pictures themselves', async () => {
  const hideLibrary = `import Module from 'node:module'
    const { _resolveFilename: find } = Module
    Module._resolveFilename = (name, ...more) => find(name === 'sharp' ? './none' : name, ...more)`
  // Reaches Node processes started from now on, where the library can no longer be found. This
  // process is running already and keeps it, which the test needs for its own photo.
  vi.stubEnv('NODE_OPTIONS', `--import data:text/javascript,${encodeURIComponent(hideLibrary)}`)
  onTestFinished(() => void vi.unstubAllEnvs())
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.resetModules()
  const { startTestService } = await import('../../tests/support/service')
  await service.close()
  service = await startTestService({ folder: null, port: null })
  await service.addAccount({ email: 'ana@example.com' })
  token = (await service.signIn('ana@example.com')).access_token
  const whole = await photo()
  expect((await smallOf(await upload('1.jpg', whole))).length).toBe(whole.size)
  // Once, although the small picture was asked for twice.
  expect(warn).toHaveBeenCalledOnce()
})

test('what could hold a script is only ever a download', async () => {
  // SVG is an image but is excluded by name; the other two aren't among the types shown in place.
  for (const type of ['image/svg+xml', 'text/html', '']) {
    const { url } = await upload(`x${type.length}`, new Blob(['<svg/>'], { type }))
    expect((await service.fetch(url)).headers.get('content-disposition')).toBe('attachment')
  }
})

test('an address ends, a changed one never worked, and fresh ones come by id', async () => {
  const { id, url } = await upload('one.png', new Blob([bytes.subarray(0, 10)], { type: 'image/png' }))
  expect((await service.fetch(url.replace('one.png', 'two.png'))).status).toBe(403)
  // Far in the future, so it is the signature that fails, which covers the end too, and not the
  // time.
  expect((await service.fetch(url.replace(/Expires=\d+/, 'Expires=9999999999'))).status).toBe(403)
  // An address holds for 24 hours from the next full hour, hence for less than 25.
  now += 26 * 3_600_000
  expect((await service.fetch(url)).status).toBe(403)

  token = (await service.signIn('ana@example.com')).access_token
  const fresh = await service.call<ServiceFile[]>('GET', '/api/v1/file/', { ids: [id, 999] }, token)
  expect(fresh.data).toHaveLength(1)
  expect((await service.fetch(fresh.data[0]!.url)).status).toBe(200)
})

test('an upload needs a policy that still holds, and stays in its own folder', async () => {
  const signature = await signUpload()
  const file = new Blob(['x'], { type: 'image/png' })
  const key = `${signature.dir}/x.png`
  expect(await post({ ...signature, signature: 'forged' }, key, file)).toBe(403)
  expect(await post(signature, 'account-2/x.png', file)).toBe(403)
  // Begins with the account's own folder and still leads out of it.
  expect(await post(signature, `${signature.dir}/../account-2/x.png`, file)).toBe(403)
  now += 2 * 3_600_000
  expect(await post(signature, key, file)).toBe(403)
})

test('a memo can only carry files of its own account', async () => {
  const { id } = await upload('one.png', new Blob(['x'], { type: 'image/png' }))
  const eve = (await service.signIn('eve@example.com')).access_token
  const memo = await service.call('POST', '/api/v2/memo', { content: 'mine', file_ids: [id] }, eve)
  expect(memo).toMatchObject({ code: -1, message: 'file_ids 中存在无效或已删除的附件' })
  // Files of others are left out like unknown ids, without an error.
  expect((await service.call('GET', '/api/v1/file/', { ids: [id] }, eve)).data).toEqual([])
})

test('an address that whoever took our port may have heard opens nothing once the service is back', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'kovra-files-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const startAgain = async () => {
    await service.close()
    service = await startTestService({ folder, port: null })
  }
  await startAgain()
  await service.addAccount({ email: 'ana@example.com' })
  token = (await service.signIn('ana@example.com')).access_token
  const { id, url } = await upload('one.png', new Blob(['a picture'], { type: 'image/png' }))
  const statusOf = async (address: string) => (await service.fetch(address)).status
  expect(await statusOf(url)).toBe(200)

  await startAgain()
  // The address hasn't expired. It fails because its signature no longer matches after the
  // restart, while the file and the session are still there, as the next lines show.
  expect(await statusOf(url)).toBe(403)
  const { data } = await service.call<ServiceFile[]>('GET', '/api/v1/file/', { ids: [id] }, token)
  expect(await statusOf(data[0]!.url)).toBe(200)
})
