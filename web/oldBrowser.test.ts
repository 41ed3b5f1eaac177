import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

const script = readFileSync(new URL('public/oldBrowser.js', import.meta.url), 'utf8')

/** What the script writes into the document of such a browser. */
function noticeIn(userAgent: string, language = 'zh-CN', signals: object = AbortSignal): string {
  let written = ''
  const document = { write: (html: string) => (written += html) }
  const window = { localStorage: {}, stop: () => (written += '(stopped)') }
  const run = new Function('navigator', 'document', 'window', 'AbortSignal', script)
  run({ userAgent, language }, document, window, signals)
  return written
}

test.each([
  ['Mozilla/5.0 (Windows NT 6.1) AppleWebKit/537.36 Chrome/59.0.3071 Safari/537.36', true],
  ['Mozilla/5.0 (Windows NT 10.0) AppleWebKit/537.36 Chrome/60.0 Safari/537.36 Edge/15', false],
  ['Mozilla/5.0 (Macintosh) AppleWebKit/605 Version/13.1 Safari/605', true],
  ['Mozilla/5.0 (Macintosh) AppleWebKit/605 Version/14.0 Safari/605', false],
  ['Mozilla/5.0 (Macintosh) AppleWebKit/605 CriOS/99 Version/13.1 Safari/605', false],
  ['Mozilla/4.0 (compatible; MSIE 8.0; Windows NT 6.1)', true],
  ['Mozilla/5.0 (X11; Linux x86_64; rv:50.0) Gecko/20100101 Firefox/50.0', false],
])('%s', (userAgent, isOld) => {
  expect(noticeIn(userAgent) !== '').toBe(isOld)
})

test('a browser that lacks what the pages need is too old, whatever its name', () => {
  expect(noticeIn('Firefox/99.0', 'en', {})).toContain('your browser is old version')
})

test('the notice speaks Chinese or English, and nothing else loads', () => {
  expect(noticeIn('Chrome/50', 'zh-TW')).toMatch(/浏览器版本过低.*\(stopped\)$/s)
  expect(noticeIn('Chrome/50', 'fr')).toContain('your browser is old version')
})
