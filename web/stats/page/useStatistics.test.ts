// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { usePageData } from '@web/data'
import { openDataLayer } from '@web/data/testing/dataLayer'
import { useStatistics } from './useStatistics'

vi.mock('@web/services', async (original) => ({ ...(await original<object>()), useBusEvents: vi.fn() }))

test('a month that cannot be read says so, shows no other month in its place, and can be tried again', async () => {
  const layer = openDataLayer()
  usePageData(layer)
  vi.spyOn(console, 'error').mockImplementation(vi.fn())
  const month = ref('2025-01')
  const { ofMonth } = effectScope().run(() => useStatistics(month))!
  await expect.poll(() => ofMonth.figures?.month).toBe('2025-01')

  vi.spyOn(layer.DBUtil, 'getMemoCountByMonth').mockRejectedValueOnce(new Error('unreadable'))
  month.value = '2025-02'
  await expect.poll(() => ofMonth).toMatchObject({ hasFailed: true, figures: null })

  await ofMonth.load()
  expect(ofMonth).toMatchObject({ hasFailed: false, figures: { month: '2025-02' } })
})
