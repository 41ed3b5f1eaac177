/*
 * Exercises the tag routes through calls to a service that is started anew for each test, with one
 * account signed in. The tests change tags as a client would and then pull them from the
 * beginning, so they judge what a device gets to see and not the stored rows. Renames take up most
 * of them: tags below, names already taken, and former names passed on.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { ServiceTag } from '@common/service/records'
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

/**
 * Splits a route such as "GET /api/v1/tag/tree" at its space and sends it with the account's
 * token. Parameters given by a test override the default `tz`.
 */
const call = <Data>(route: string, parameters: Parameters = {}) => {
  const [method = '', path = ''] = route.split(' ')
  return service.call<Data>(method, path, { tz: '0:0', ...parameters }, token)
}
/**
 * Starts from 0, so deleted tags come along too; tests that want the live ones have to filter.
 */
const pulledTags = async (parameters: Parameters = {}) =>
  (await call<ServiceTag[]>('GET /api/v1/tag/updated/', { latest_updated_at: '0', ...parameters })).data

test('a renamed tag keeps its icon and takes the tags below it along', async () => {
  const home = (await call<ServiceTag>('POST /api/v1/tag/pin', { tag: 'home' })).data
  await call('POST /api/v1/tag/icon', { tag: 'home', icon_type: 'emoji', icon_value: '🏠' })
  await call('POST /api/v1/tag/icon', { tag: 'home/garden', icon_type: 'emoji', icon_value: '🌷' })
  // Begins with "home" but isn't below it, so the rename must leave it alone.
  await call('POST /api/v1/tag/pin', { tag: 'homework' })

  const renamed = await call<ServiceTag>(`PUT /api/v1/tag/${home.id}`, {
    name: 'house',
    old_tag_name: 'home',
    order: 0,
  })
  // An `order` of 0 leaves the position as it is.
  expect(renamed.data).toMatchObject({ id: home.id, name: 'house', icon_value: '🏠', pin: 1 })
  expect((await pulledTags()).map(({ name }) => name).sort()).toEqual(['homework', 'house', 'house/garden'])
})

test('everybody hears of a new name of a tag, except who gave it', async () => {
  await call('PUT /api/v1/tag/', { name: 'job', old_tag_name: 'work', renamer: 'laptop' })
  await call('PUT /api/v1/tag/', { name: 'office', old_tag_name: 'job', renamer: 'phone' })
  // The tag ends with "work" given up by the laptop and "job" by the phone. Each device hears only
  // the name it didn't give up itself, and a caller without a name hears both.
  const heard = async (renamer: string) =>
    (await pulledTags({ renamer })).flatMap(({ old_names }) => old_names)
  expect([await heard('laptop'), await heard('phone'), await heard('')]).toEqual([
    ['job'],
    ['work'],
    ['work', 'job'],
  ])
})

test('a tag moved below itself and back keeps its icon, and so does the one whose name it takes', async () => {
  const icons = async () =>
    Object.fromEntries((await pulledTags()).map(({ name, icon_value }) => [name, icon_value]))
  await call('POST /api/v1/tag/icon', { tag: 'home', icon_type: 'emoji', icon_value: '🏠' })
  await call('POST /api/v1/tag/icon', { tag: 'home/home', icon_type: 'emoji', icon_value: '🌷' })
  // The longest name moves first: "home/home" makes room as "home/home/home" before "home" takes
  // its place. The other order would find the name taken and delete "home".
  await call('PUT /api/v1/tag/', { name: 'home/home', old_tag_name: 'home' })
  expect(await icons()).toEqual({ 'home/home': '🏠', 'home/home/home': '🌷' })
  // On the way up the shortest goes first, for the same reason.
  await call('PUT /api/v1/tag/', { name: 'home', old_tag_name: 'home/home' })
  expect(await icons()).toEqual({ home: '🏠', 'home/home': '🌷' })
})

test('a tag renamed to one that exists leaves that one, and is gone on other devices', async () => {
  const icon = { icon_type: 'emoji', icon_value: '💼' }
  const { data: job } = await call<ServiceTag>('POST /api/v1/tag/icon', { tag: 'job', ...icon })
  await call('POST /api/v1/tag/pin', { tag: 'work' })
  // A client that never learned the id sends none.
  const { data } = await call<ServiceTag>('PUT /api/v1/tag/', { name: 'work', old_tag_name: 'job' })
  // The icon of "job" is not carried over: "work" keeps its pin and has no icon, which reads as
  // -1.
  expect(data).toMatchObject({ name: 'work', pin: 1, icon_value: -1 })
  const live = async () =>
    (await pulledTags()).flatMap(({ name, deleted_at }) => (deleted_at === null ? [name] : []))
  expect(await live()).toEqual(['work'])

  // A client that has not heard of that yet still sends the old one's id.
  await call(`PUT /api/v1/tag/${job.id}`, { name: 'office', old_tag_name: 'work' })
  expect(await live()).toEqual(['office'])
  // A new tag of that name begins without the icon.
  expect((await call('POST /api/v1/tag/pin', { tag: 'job' })).data).toMatchObject({ icon_value: -1 })
})

test('deleting a tag with its memos takes the written form of its name, and the tags below', async () => {
  const contents = ['#R&amp;D', '#R&amp;D/plans', '#R', 'no tag']
  await service.addMemos(
    'ana@example.com',
    contents.map((content) => ({ content })),
  )
  // Memos hold the ampersand escaped, so the plain form matches none. The written form takes the
  // memo with "/plans" too, and leaves "#R", which is merely a shorter name.
  expect((await call('PUT /api/v1/tag/memo/delete', { tag: 'R&D' })).data).toEqual({ delete_num: 0 })
  expect((await call('PUT /api/v1/tag/memo/delete', { tag: 'R&amp;D' })).data).toEqual({ delete_num: 2 })
  const live = (await service.memos('ana@example.com')).filter(({ deleted_at }) => !deleted_at)
  expect(live.map(({ content }) => content).sort()).toEqual(['#R', 'no tag'])
})

test('the order of tags has a new stamp after every change, and none before the first', async () => {
  const tree = async () =>
    (await call<{ tag_tree: string[]; updated_at: string }>('GET /api/v1/tag/tree')).data
  const stamps = [(await tree()).updated_at]
  expect(stamps).toEqual([''])
  // The empty order counts as a change as well and must be read back as an empty list.
  for (const order of [['b', 'a', '中文/子'], ['a', 'b'], []]) {
    expect((await call('POST /api/v1/tag/tree', { tag_tree: order })).code).toBe(0)
    expect((await tree()).tag_tree).toEqual(order)
    stamps.push((await tree()).updated_at)
  }
  // Three changes and the empty stamp from before them make four different values.
  expect(new Set(stamps).size).toBe(4)
})
