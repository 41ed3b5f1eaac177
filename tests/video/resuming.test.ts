import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { normalizeVideoConfig } from '@common/memos/videoFiles'
import { askVideoWorker } from '@web/data/videos/askVideoWorker'
import { SimulatedClock } from '@web/services/testing'
import { startTestService, type TestService } from '../support/service'
import { Chance } from '../sync/chance'
import { Device } from '../sync/device'

const ANA = 'ana@example.org'
/** Five parts. */
const COPY_BYTES = 9 * 1024 * 1024

vi.mock('@web/data/videos/askVideoWorker', () => ({
  askVideoWorker: vi.fn(async () => ({ copy: new ArrayBuffer(COPY_BYTES), notes: [], seconds: 3 })),
}))

let clock: SimulatedClock
let service: TestService
let device: Device
let ana: { id: number; email: string }

/** The code that uploads is loaded when it is needed, which takes time of another clock than ours. */
async function until<Result>(promise: Promise<Result>): Promise<Result> {
  await clock.advance(0)
  await vi.dynamicImportSettled()
  return clock.until(promise)
}

const client = () => device.windows[0]!.client
const wish = { uploadMode: 'standard', config: normalizeVideoConfig() } as const
const pick = () => until(client().DBUtil.keepVideo(new File(['film'], 'walk.mov', { lastModified: 1 }), wish))
const upload = (requestId: string) => until(client().DBUtil.uploadMemoVideo({ requestId }))
const sync = () => until(client().DBUtil.syncWithPromise())
const kept = async () => {
  const { videoFiles, videoUploadSessions } = client().context.database
  return (await videoFiles.count()) + (await videoUploadSessions.count())
}
const sentParts = async () =>
  (await service.requests()).filter(({ method, path }) => method === 'PUT' && path.startsWith('/objects'))
/** Uploads until the connection is lost after two parts. */
async function breakOff(requestId: string) {
  const onProgress = (share: number) => share >= 0.4 && device.faults.push('drop', 'drop', 'drop')
  const result = await until(client().DBUtil.uploadMemoVideo({ requestId, onProgress }))
  expect(result).toMatchObject({ ok: false, canWait: true })
  device.faults.length = 0
}

beforeEach(async () => {
  vi.mocked(askVideoWorker).mockClear()
  clock = new SimulatedClock()
  service = await startTestService({ folder: null, port: null, clock })
  ana = { ...(await service.addAccount({ email: ANA })), email: ANA }
  device = new Device(service, clock, new Chance(1), 0)
  await device.signIn(ana)
  await clock.advance(1000)
})
afterEach(() => {
  device.closeWindow(0)
  return service.close()
})

test('a broken upload goes on after a restart: no part twice, no second transcoding', async () => {
  const requestId = await pick()
  await breakOff(requestId)
  device.closeWindow(0)
  device.openWindow()
  expect(await pick()).toBe(requestId)
  expect(await upload(requestId)).toMatchObject({ ok: true, file: { size: COPY_BYTES, seconds: 3 } })
  expect(await sentParts()).toHaveLength(5)
  expect(askVideoWorker).toHaveBeenCalledOnce()
})

test('a refused completion is asked for again without sending the video twice', async () => {
  const requestId = await pick()
  await service.fail({ path: '/complete$', times: 1, action: 'code', value: -1 })
  expect(await upload(requestId)).toMatchObject({ ok: false, errorCode: 'failed' })
  expect(await upload(requestId)).toMatchObject({ ok: true, file: { size: COPY_BYTES } })
  expect(await sentParts()).toHaveLength(5)
})

test('an upload that the service has forgotten begins anew', async () => {
  const requestId = await pick()
  await breakOff(requestId)
  await service.call('DELETE', '/api/v1/file/video/uploads/1', {}, (await service.signIn(ANA)).access_token)
  expect(await upload(requestId)).toMatchObject({ ok: true, file: { size: COPY_BYTES } })
})

test('a video that is removed offline leaves nothing, here or on the service', async () => {
  const requestId = await pick()
  await breakOff(requestId)
  device.connect(false)
  await until(client().DBUtil.cancelMemoVideoUpload(requestId))
  device.connect(true)
  await clock.advance(30_000)
  await sync()
  expect(await kept()).toBe(0)
  expect(await service.requests()).toContainEqual(
    expect.objectContaining({ method: 'DELETE', path: expect.stringContaining('/video/uploads/1') }),
  )
})

test("a memo's waiting video outlasts another user's visit, and arrives once", async () => {
  device.connect(false)
  const videoRequestId = await pick()
  const files = [{ id: 0, type: 'video', name: 'walk.mov', videoRequestId }]
  await until(client().DBUtil.addMemo({ content: '<p>a walk</p>', files }))
  // An edit that takes it out may still be cancelled.
  await until(client().DBUtil.cancelMemoVideoUpload(videoRequestId))
  device.closeWindow(0)

  const email = 'ben@example.org'
  await device.signIn({ ...(await service.addAccount({ email })), email })
  await until(client().DBUtil.getTotalActionCount())
  await until(client().DBUtil.clearDB())
  device.closeWindow(0)

  await device.signIn(ana)
  device.connect(true)
  await clock.advance(30_000)
  await vi.waitFor(async () => expect(await sync()).toMatchObject({ success: true }), 20_000)
  expect(await service.memos(ANA)).toMatchObject([{ files: [{ type: 'video', size: COPY_BYTES }] }])
  await clock.advance(30_000)
  await sync()
  expect(await kept()).toBe(0)
})
