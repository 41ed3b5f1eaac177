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

test('a view that fails when it hears of the data stops neither a sync nor a save', async () => {
  const { DBUtil, context } = openDataLayer()
  for (const name of ['sync-start', 'sync-finish', 'memo-updated'] as const)
    context.services.eventBus.on(name, () => {
      throw new Error('This view is broken')
    })
  await DBUtil.syncWithPromise().catch(() => {})
  await expect(DBUtil.syncWithPromise()).rejects.toMatchObject({ code: 'PULL_ERROR' })
  // An error would say that the memo was not stored, and the user would send it again.
  expect(await DBUtil.addMemo({ content: 'once' })).toMatchObject({ content: 'once' })
})
