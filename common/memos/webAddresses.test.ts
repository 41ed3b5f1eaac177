import { expect, test } from 'vitest'
import { webAddresses } from './webAddresses'

test.each([
  ['见https://a.b/c看看，再说', ['https://a.b/c']],
  ['https://a.b/c和https://a.b/d。', ['https://a.b/c', 'https://a.b/d']],
  ['https://a.b看看', ['https://a.b']],
  ['https://例子.中国/茶 https://a.b/wiki/茶', ['https://例子.中国/茶', 'https://a.b/wiki/茶']],
  ['https://a.b/2026年报.pdf很好', ['https://a.b/2026年报.pdf']],
  ['(HTTP://a.b/Tea_(drink)). https://a.b/c(see d)', ['HTTP://a.b/Tea_(drink)', 'https://a.b/c']],
  ['[x](https://a.b/c?d[0]=1&e=f#g) [https://a.b!]', ['https://a.b/c?d[0]=1&e=f#g', 'https://a.b']],
  ['「https://a.b/c」…"http://[::1]:80/"', ['https://a.b/c', 'http://[::1]:80/']],
  ['https://, https://... http:///a', []],
])('the addresses of %s are %j', (text, addresses) =>
  expect([...text.matchAll(webAddresses())].map(([address]) => address)).toEqual(addresses),
)

test('a long text without an end costs no time', () => {
  const started = performance.now()
  for (const piece of ['茶', '(', '(a', '.', '[(', '茶.'])
    for (const [before, after] of [['c'], ['(', '.a']])
      webAddresses().exec(`https://a.b/${before}${piece.repeat(30_000)}${after ?? ''}`)
  expect(performance.now() - started).toBeLessThan(1000)
})
