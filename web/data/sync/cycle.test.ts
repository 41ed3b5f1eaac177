import { expect, test } from 'vitest'
import { openDataLayer } from '../testing/dataLayer'

test('a sync that cannot even begin says so, and ends for whoever shows that it runs', async () => {
  const { DBUtil, context } = openDataLayer()
  const heard: string[] = []
  for (const name of ['sync-start', 'sync-finish', 'sync-app-finish'] as const)
    context.services.eventBus.on(name, () => heard.push(name))
  // Nobody is signed in.
  await expect(DBUtil.syncWithPromise()).rejects.toMatchObject({ success: false, code: 'PULL_ERROR' })
  expect(heard).toEqual(['sync-start', 'sync-finish'])
  expect(DBUtil.isSyncing).toBe(false)
})
