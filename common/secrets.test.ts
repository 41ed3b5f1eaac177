import { expect, test } from 'vitest'
import { maskSecrets } from './secrets'

test('a long line without secrets, a picture written as text for instance, is looked through at once', () => {
  const line = 'x'.repeat(60_000)
  const start = performance.now()
  expect(maskSecrets(line)).toBe(line)
  expect(performance.now() - start).toBeLessThan(500)
})
