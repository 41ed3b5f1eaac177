import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startTestService, type TestService } from '../../tests/support/service'

/** Always the same ones. `BACKUPS=500 npm test -- web/import/backups.test.ts` plays more. */
const COUNT = Number(process.env.BACKUPS ?? 6)

type JsDom = { JSDOM: new (page: string, options: object) => { window: Window & typeof globalThis } }

/** Export and import read markup; everything else runs as it does without a page. */
const OF_A_PAGE = [
  'document',
  'DOMParser',
  'Node',
  'Element',
  'HTMLElement',
  'localStorage',
  'location',
] as const

/** No picture loads here. */
vi.mock('./engine/images', async (original) => ({
  ...(await original<object>()),
  isTooLargePicture: async () => false,
}))

let service: TestService
beforeAll(async () => {
  const { JSDOM } = (await import('jsdom' as string)) as JsDom
  const { window } = new JSDOM('', { url: 'http://127.0.0.1/' })
  vi.stubGlobal('window', window)
  for (const name of OF_A_PAGE) vi.stubGlobal(name, window[name])
  vi.spyOn(console, 'info').mockImplementation(() => {})
  service = await startTestService({ folder: null, port: null })
})
afterAll(() => service.close())

test(
  'backups come back with nothing missing and nothing twice',
  { timeout: 60_000 + COUNT * 2000 },
  async () => {
    const { playRestore } = await import('./testing/playRestore')
    for (let seed = 1; seed <= COUNT; seed++) {
      const { expected, restored, again } = await playRestore(service, seed)
      expect(restored, `backup ${seed}`).toEqual(expected)
      expect(again).toBe(0)
    }
  },
)

test('after an older backup of the service, an export brings what was edited since, once', async () => {
  const { playOlderBackup } = await import('./testing/playRestore')
  expect(await playOlderBackup(service)).toEqual([
    ['bread</p', 'long wor', 'plan, fi', 'plan</p>'],
    ['bread</p', 'long wor', 'plan</p>', 'word wor'],
  ])
})
