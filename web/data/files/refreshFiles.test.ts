import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { expect, test } from 'vitest'
import { createServices } from '@web/services'
import { createTestPage, ScriptedService, SimulatedBrowser } from '@web/services/testing'
import { createDataLayer } from '../client'
import { memo } from '../testing/dataLayer'
import { refreshExpiredFiles } from './refreshFiles'

test('pictures that were stored without a small one get theirs, and none is asked for twice', async () => {
  const service = new ScriptedService()
  const addressOf = (name: string) => `https://files.example/${name}?Expires=99999999999`
  const file = (id: number, url: string, thumbnail_url: string) => ({
    id,
    type: 'image',
    name: '',
    url: addressOf(url),
    thumbnail_url: addressOf(thumbnail_url),
  })
  const answers = [file(1, 'a', 'a/small'), file(2, 'b', 'b')]
  service.endpoints['/api/v1/file/'] = () => ({ code: 0, data: answers })
  const database = { indexedDB: new IDBFactory(), IDBKeyRange }
  const window = new SimulatedBrowser({ fetch: service.fetch }).openWindow({ database })
  const { context } = createDataLayer(createServices(window, createTestPage()))
  await context.database.memos.add(
    memo('', { files: [file(1, 'a', 'a'), file(2, 'b', 'b'), file(3, 'c', 'd')] }),
  )

  const stored = () => context.database.memos.toArray()
  expect(await refreshExpiredFiles(context, await stored())).toBe(true)
  const [{ files }] = (await stored()) as [Awaited<ReturnType<typeof stored>>[0]]
  expect(files!.map(({ thumbnail_url }) => thumbnail_url)).toEqual([addressOf('a/small'), '', addressOf('d')])
  expect(await refreshExpiredFiles(context, await stored())).toBe(false)
  expect(service.requests).toHaveLength(1)
})
