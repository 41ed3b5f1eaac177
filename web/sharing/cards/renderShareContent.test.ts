// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { getMemoUrl } from '@common/pages/memoAddress'
import { renderShareContent } from './renderShareContent'

function shown(content: string, includeTag?: boolean) {
  const root = document.createElement('div')
  root.innerHTML = renderShareContent(content, includeTag)
  const textsOf = (selector: string) => [...root.querySelectorAll(selector)].map((one) => one.textContent)
  return { root, textsOf }
}

test.each([
  ['<p>#a#b #️⃣x</p>', ['#a', '#b']],
  ['#bare text', ['#bare']],
  ['<p style="color:#333">https://a.example/x#part #R&amp;D</p>', ['#R&D']],
])('the tags of %s are %j', (content, tags) => expect(shown(content).textsOf('.tag-warp')).toEqual(tags))

test('tags and marks are split into whole characters', () => {
  const { textsOf } = shown('<p>#家👨‍👩‍👧 <mark>好<strong>的</strong></mark></p>')
  expect(textsOf('.tag')).toEqual(['#', '家', '👨‍👩‍👧'])
  expect(textsOf('.mark')).toEqual(['好', '的'])
})

test.each([
  ['<p>Read #book today</p>', '<p>Read  today</p>'],
  ['<p>#sec<strong>ret/plan</strong> x</p><p>next</p>', '<p><strong></strong> x</p><p>next</p>'],
  ['<p>#a #b</p><p>text</p><p></p>', '<p>text</p><p></p>'],
])('without its tags %s is %s', (content, rest) => expect(renderShareContent(content, false)).toBe(rest))

test('addresses stand in full, and a link to a memo is an icon', () => {
  const { root, textsOf } = shown(`<p>见https://a.example/?b=1&amp;c=2，再看${getMemoUrl('abc')}</p>`)
  expect(textsOf('a')).toEqual(['https://a.example/?b=1&c=2', ''])
  expect(root.querySelector('a.inner_memo_link[slug=abc] svg')).not.toBeNull()
})

test.each([
  ['<p>a&lt;b and c&gt;d</p>', '<p>a&lt;b and c&gt;d</p>'],
  ['<p>&lt;b&gt;bold&lt;/b&gt;</p>', '<p><b>bold</b></p>'],
  ['<p>书：《名》：好</p>', '<p>书：\u200B《名》\u200B：好</p>'],
  ['<p onclick="x()">a<script>x()</script></p>', '<p>a</p>'],
  [
    '<form><math><mtext></form><form><mglyph><style></math><p style="position:fixed">a</p>',
    '<div></div><div></div>',
  ],
])('%s is shown as %s', (content, markup) => expect(renderShareContent(content)).toBe(markup))
