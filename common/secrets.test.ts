import { expect, test } from 'vitest'
import { maskSecrets } from './secrets'

test('a long line without secrets, a picture written as text for instance, is looked through at once', () => {
  const line = 'x'.repeat(60_000)
  const start = performance.now()
  expect(maskSecrets(line)).toBe(line)
  expect(performance.now() - start).toBeLessThan(500)
})

test.each([
  ['at /?token=abc%26def&a=1', 'at /?token=***&a=1'],
  ['to /login?next=%2Fmine%3Ftoken%3Dabc%2526def%26a%3D1 now', 'to /login?next=/mine?token=***&a=1 now'],
  ['u=%252F%253Frefresh_token%253Dabc', 'u=/?refresh_token=***'],
  ['/?%74oken=abc', '/?token=***'],
  ['body=%7B%22password%22%3A%22abc%22%7D', 'body={"password":***}'],
  ['h=Authorization%3A%20Bearer%20abc', 'h=Authorization: *** ***'],
  ['{"url":"/?token\\u003dabc"}', '{"url":"/?token=***"}'],
  ['/mine?tag=%E8%8A%B1%26b 100% done', '/mine?tag=%E8%8A%B1%26b 100% done'],
])('%s is logged as %s', (line, logged) => expect(maskSecrets(line)).toBe(logged))
