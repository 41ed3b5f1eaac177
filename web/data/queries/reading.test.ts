// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { withoutMarkup } from '@common/memos/markup'
import { markOf, readingOf } from './reading'

const bothWays = (content: string) => [readingOf(content), markOf(withoutMarkup(content))]

test.each([
  ['<p>a</p><br/><span class="tag">#导入</span>', '<p>a</p><br><span>#导入</span>'],
  ['<p>&quot;it&#39;s&quot; R&amp;D &#33590;</p>', '<p>"it\'s" R&amp;D 茶</p>'],
  ['<div>caf&eacute; &mdash; &hellip;</div>', '<div>café — …</div>'],
  ['<P>a<P>b', '<p>a</p><p>b</p>'],
  ['plain\u00A0 text ', 'plain&nbsp;text'],
  ["<a class='x' href='https://a.b/c'>there</a>", '<a href="https://a.b/c">there</a>'],
])('%s reads as %s', (one, other) => expect(bothWays(one)).toEqual(bothWays(other)))

test.each([
  ['<p>a</p><p>b</p>', '<p>a b</p>'],
  ['<a href="https://a.b/c">there</a>', '<a href="https://a.b/d">there</a>'],
  ['<p>«да»</p>', '<p>«нет»</p>'],
  ['a &lt; b', 'a b'],
])('%s reads otherwise than %s', (one, other) => expect(readingOf(one)).not.toBe(readingOf(other)))
