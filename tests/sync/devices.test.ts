import { afterEach, beforeEach, expect, test } from 'vitest'
import { isLive, type MemoRecord } from '@web/data'
import { SimulatedClock } from '@web/services/testing'
import { startTestService, type TestService } from '../support/service'
import { Chance } from './chance'
import { Device } from './device'

let clock: SimulatedClock
let service: TestService

beforeEach(async () => {
  clock = new SimulatedClock()
  service = await startTestService({ folder: null, port: null, clock })
})
afterEach(() => service.close())

/** A device of someone whose account holds these memos already. */
async function openDevice(email: string, memos: { content: string }[] = []): Promise<Device> {
  const user = await service.addAccount({ email })
  await service.addMemos(email, memos)
  const device = new Device(service, clock, new Chance(1), 0)
  device.connect(false)
  await device.signIn({ ...user, email })
  return device
}

async function textsOn(device: Device): Promise<string[]> {
  const memos: MemoRecord[] = await device.windows[0]!.client.context.database.memos.toArray()
  return memos
    .filter(isLive)
    .map(({ content }) => content)
    .sort()
}

test('a first load that breaks at any request ends complete, with all that was written meanwhile', async () => {
  // Three pages, all changed in one second.
  const memos = Array.from({ length: 450 }, (_, index) => ({ content: `<p>old ${index}</p>` }))
  for (let request = 0; request < 6; request++) {
    const email = `${request}@example.org`
    const device = await openDevice(email, memos)
    await clock.until(device.windows[0]!.client.DBUtil.addMemo({ content: '<p>before</p>' }))
    device.connect(true)
    // The connection breaks, then the page is loaded anew.
    device.faults[request] = 'drop'
    await clock.advance(2500)
    const { DBUtil } = device.windows[0]!.client
    await clock.until(DBUtil.addMemo({ content: '<p>during</p>' }))
    device.closeWindow(0)
    device.openWindow()
    await clock.advance(60_000)

    const expected = ['<p>before</p>', '<p>during</p>', ...memos.map(({ content }) => content)].sort()
    expect(await textsOn(device)).toEqual(expected)
    expect((await service.memos(email)).map(({ content }) => content).sort()).toEqual(expected)
    device.closeWindow(0)
  }
})

test('two windows run one sync at a time, and each hears what the other writes', async () => {
  const device = await openDevice('ana@example.org')
  const other = device.openWindow().client
  const [{ client }] = device.windows as [(typeof device.windows)[0]]
  device.connect(true)
  await clock.advance(5000)

  const heard: string[] = []
  other.eventBus.on('memo-updated', ({ content }) => heard.push(content))
  device.mostRequestsAtOnce = 0
  await clock.until(
    Promise.all([
      client.DBUtil.addMemo({ content: '<p>one</p>' }),
      other.DBUtil.addMemo({ content: '<p>two</p>' }),
    ]),
  )
  await clock.advance(10_000)
  expect(heard).toContain('<p>one</p>')
  expect(device.mostRequestsAtOnce).toBe(1)
  expect((await service.memos('ana@example.org')).map(({ content }) => content).sort()).toEqual([
    '<p>one</p>',
    '<p>two</p>',
  ])
  while (device.windows.length) device.closeWindow(0)
})

test('pins, icons and names of tags reach the other device, whoever knew the tag first', async () => {
  const email = 'ana@example.org'
  const laptop = await openDevice(email, [{ content: '<p>#work one</p>' }])
  laptop.connect(true)
  await clock.advance(5000)
  const { DBUtil } = laptop.windows[0]!.client
  await clock.until(DBUtil.pinTag('work'))
  await clock.until(DBUtil.changeTagIcon('work', '🌱'))
  await clock.advance(5000)
  expect(await clock.until(DBUtil.renameTag('work', 'job'))).toBe(true)
  await clock.advance(5000)

  const phone = new Device(service, clock, new Chance(2), 0)
  await phone.signIn({ id: 1, email })
  await clock.advance(5000)
  for (const { windows } of [laptop, phone]) {
    const { database } = windows[0]!.client.context
    const tags = (await database.tagInfos.toArray()).filter(({ deleted_at }) => !deleted_at)
    expect(tags).toMatchObject([{ name: 'job', pin: 1, icon_value: '🌱' }])
    expect(await database.tag_actions.count()).toBe(0)
  }
  expect(await textsOn(phone)).toEqual(['<p>#job one</p>'])
  for (const device of [laptop, phone]) device.closeWindow(0)
})
