import { expect, test } from 'vitest'
import { replaceTagNameInContent, withTags } from './tagContent'

test.each([
  ['<p>#a and #a/b, not #ab or #b/a</p>', '<p>#new and #new/b, not #ab or #b/a</p>'],
  ['<p>https://x.org/#a #a</p>', '<p>https://x.org/#a #new</p>'],
  ['<p>see(https://x.org/p#a)#a#a</p>', '<p>see(https://x.org/p#a)#new#new</p>'],
  // Formatting inside the name goes; what began before it goes on behind it.
  ['<p>#<strong>a</strong> <mark>#a</mark> x</p>', '<p>#new <mark>#new</mark> x</p>'],
  ['<p>#a<u>/b c</u></p>', '<p>#new/b<u> c</u></p>'],
])('renames in %s', (before, after) => {
  expect(replaceTagNameInContent(before, 'a', 'new')).toBe(after)
})

test('an "&" in a tag is found however it is written', () => {
  expect(replaceTagNameInContent('<p>#r&amp;d.x #r&d.x</p>', 'r&amp;d.x', 'b')).toBe('<p>#b #b</p>')
  expect(replaceTagNameInContent('<p>#r&amp;dyx</p>', 'r&amp;d.x', 'b')).toBe('<p>#r&amp;dyx</p>')
})

test.each([
  ['<p>one #a two</p>', '<p>one  two</p>'],
  ['<p>#a/b #ab</p>', '<p>#a/b #ab</p>'],
  ['<p>text</p><p></p><p>#a</p>', '<p>text</p>'],
  ['<p>text<br>#a #a </p>', '<p>text</p>'],
  ['<p>text<br><strong>#a</strong></p>', '<p>text</p>'],
  ['<p>#a</p><p></p><p>text</p>', '<p></p><p>text</p>'],
  ['<p>#a</p>', ''],
  ['#a', ''],
  ['text<br>#a', 'text'],
  ['<ul><li><p>x</p></li><li><p>y #a</p></li></ul>', '<ul><li><p>x</p></li><li><p>y </p></li></ul>'],
])('removes the tag from %s', (before, after) => {
  expect(replaceTagNameInContent(before, 'a', '', { allowHierarchyContinuation: false })).toBe(after)
})

test('added tags stand in a line below the text, or in place of an empty one', () => {
  expect(withTags('<p>text</p>', ['a', 'b/c'])).toBe('<p>text</p><p>#a #b/c </p>')
  expect(withTags('<p></p>', ['a'])).toBe('<p>#a </p>')
  expect(withTags('<p><img src="a.png"></p>', ['a'])).toBe('<p><img src="a.png"></p><p>#a </p>')
})
