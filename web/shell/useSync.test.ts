// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { effectScope } from 'vue'
import { usePageData } from '@web/data'
import { openDataLayer } from '@web/data/testing/dataLayer'
import { eventBus, usePageServices } from '@web/services'
import { useSync } from './useSync'

test('a guarded task runs alone, and shows as a sync until it ends', async () => {
  const layer = openDataLayer()
  usePageServices(layer.context.services)
  usePageData(layer)
  const [{ withSyncGuard }, view] = effectScope().run(() => [useSync(), useSync()] as const)!
  const seen: boolean[] = []
  const inner = withSyncGuard(async () => {
    seen.push(view.isSyncing.value)
    await expect(withSyncGuard(async () => 'second')).rejects.toThrow('同步操作已在进行中')
    throw new Error('full disk')
  })
  await expect(inner).rejects.toThrow('full disk')
  expect(await withSyncGuard(async () => 'third')).toBe('third')
  eventBus.emit('sync-start')
  await expect(withSyncGuard(async () => 'fourth')).rejects.toThrow('同步操作已在进行中')
  expect([...seen, view.isSyncing.value]).toEqual([true, true])
})
