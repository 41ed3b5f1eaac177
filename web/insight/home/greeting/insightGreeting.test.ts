/*
 * Checks which line pickGreeting chooses at a fixed moment; each test starts from a new page store
 * over the storage of a new simulated browser.
 */
import { beforeEach, expect, test } from 'vitest'
import { SimulatedBrowser } from '@web/services/testing'
import { createPageStore } from '@web/store'
import { pickGreeting } from './insightGreeting'

const NOW = new Date(2025, 2, 31, 9).getTime()
const stats = {
  totalMemos: 0,
  insightCount: 1,
  lastInsightDate: null,
  memosSinceLastInsight: null,
  memosThisMonth: null,
}

beforeEach(() => void createPageStore(new SimulatedBrowser().openWindow().storage))

// Counted from 31 March, 28 February lies 31 days back and exceeds the limit of 30, while 1 March
// lies exactly 30 back and still gets its number.
test.each([
  [{ insightCount: 0, totalMemos: 900 }, 'start', null],
  [{ lastInsightDate: '2025-02-28 23:59:00', totalMemos: 900 }, 'long_absence', null],
  [{ lastInsightDate: '2025-03-01 00:01:00' }, 'days_since_insight', 30],
  [{ memosThisMonth: 4, insightCount: 9 }, 'start', null],
])('%o greets with %s', (own, key, number) => {
  expect(pickGreeting({ ...stats, ...own }, NOW)).toEqual({ key, number })
})

test('no line comes twice in a row while another applies', () => {
  const keys = Array.from(
    { length: 6 },
    () => pickGreeting({ ...stats, totalMemos: 9, memosThisMonth: 5 }, NOW).key,
  )
  expect(keys.filter((key, index) => key === keys[index - 1])).toEqual([])
})
