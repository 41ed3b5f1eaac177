/*
 * Tables of answers check which limit, used and remaining points the two readers make of them.
 */
import { expect, test } from 'vitest'
import { normalizeAgentQuota, normalizeUsageQuota } from './agentQuota'

/**
 * A null quota stays null through the &&.
 */
const numbersOf = (quota: ReturnType<typeof normalizeAgentQuota>) =>
  quota && [quota.limit, quota.used, quota.remaining]

// In the third row 15 used of 10 are cut to 10, which leaves 0.
test.each([
  [{ total_points: 100, remaining_points: 30 }, [100, 70, 30]],
  [{ used_points: 20, remaining_points: '30' }, [50, 20, 30]],
  [{ total_points: 10, used_points: 15 }, [10, 10, 0]],
  [{ total_points: 100, enabled: false }, null],
  [{ total_points: 'many' }, null],
  [{ total_points: -1 }, null],
])('the allowance %j is %j', (entitlement, numbers) => {
  expect(numbersOf(normalizeAgentQuota({ entitlement }))).toEqual(numbers)
})

// A limit alone tells nothing of use, so the last row gives null.
test.each([
  [{ usage: { limit: 20, used: 5 } }, [20, 5, 15]],
  [{ binding: { unlimited: true } }, [null, null, null]],
  [{ limit: 20 }, null],
])('the older answer %j is %j', (answer, numbers) => {
  expect(numbersOf(normalizeUsageQuota(answer))).toEqual(numbers)
})
