import { expect, test } from 'vitest'
import { formatCount } from './numbers'

test.each([
  [undefined, '0'],
  [999, '999'],
  [1234, '1,234'],
  [100_000, '100,000'],
  [123_456, '123.5k'],
])('a count of %s is shown as %s', (count, text) => expect(formatCount(count)).toBe(text))
