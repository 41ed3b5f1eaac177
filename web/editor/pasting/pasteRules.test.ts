import { expect, test } from 'vitest'
import { choosePaste, type Paste } from './pasteRules'
import { listsFromText } from './listText'

const WORD = '<html xmlns:o="urn:schemas-microsoft-com:office:office"><li>x</li>'
const engine: Paste = { as: 'engine' }

test.each<[string, string, Paste, Partial<Parameters<typeof choosePaste>[1]>?]>([
  ['plain words', '', engine],
  ['a\n  b', '<meta charset="utf-8"><pre>a\n  b</pre>', { as: 'text', text: 'a\n  b' }],
  ['a\n  b', '<div style="color: red; white-space: pre;"><div>a</div></div>', { as: 'text', text: 'a\n  b' }],
  ['- 5 degrees', '', engine, { isInLine: true }],
  [
    'https://a.example/x',
    '<a href="https://a.example/x">A</a>',
    { as: 'text', text: 'https://a.example/x ' },
  ],
  ['see https://a.example', '', engine],
  ['see https://a.example', WORD, { as: 'html', html: 'see https://a.example' }],
  ['if a<b and b>c\r\nR&D\r\n', WORD, { as: 'html', html: 'if a&lt;b and b&gt;c<br>R&amp;D' }],
  [
    '- a\n- b\n- c',
    '<li>a</li><li>b</li>',
    { as: 'html', html: '<ul><li><p>a</p></li><li><p>b</p></li><li><p>c</p></li></ul>' },
  ],
  ['- a\n- b', '<li>a</li><li>b</li>', engine],
  ['- a\n- b', '<li>a</li><li>b</li><li>c</li>', engine],
  ['<p>a</p><p>b</p>', '', { as: 'html', html: '<p>a</p><p>b</p>' }],
  ['write </p> at the end', '', engine],
  ['ab', '', engine, { length: 29_998 }],
  ['abc', '', { as: 'nothing' }, { length: 29_998 }],
])('%j with %j', (text, html, paste, place) =>
  expect(choosePaste({ text, html }, { length: 0, isInLine: false, ...place })).toEqual(paste),
)

test('lists in text keep their nesting, their numbers, every character and the empty lines around them', () => {
  const text =
    '1. learn\n2. read\nPlan:\n\n3. use __init__ & a<b\n   - **two** and 2**3**4\n   more\n\n4. last\n\n\nend\n'
  expect(listsFromText(text)).toBe(
    '<ol><li><p>learn</p></li><li><p>read</p></li></ol><p>Plan:</p><p></p><ol start="3"><li><p>use __init__ &amp; a&lt;b</p>' +
      '<ul><li><p><strong>two</strong> and 2**3**4</p><p>more</p></li></ul></li>' +
      '<li><p>last</p></li></ol><p></p><p></p><p>end</p>',
  )
})

test('a date among steps leaves the lists that stand in these', () => {
  expect(listsFromText('1. plan\n   1. buy\n   2. bake\n2. eat\n\n24. Dezember')).toBe(
    '<p>1. plan</p><ol><li><p>buy</p></li><li><p>bake</p></li></ol><p>2. eat</p><p></p><p>24. Dezember</p>',
  )
})

test.each(['3. Mai\n7. Mai', '7. Mai\n8. Mai', '1. Mai\nZoo\n3. Mai', '1. Januar\n1. Mai', '1984. A year'])(
  'dates are no list, and stay text: %j',
  (text) => expect(choosePaste({ text, html: '' }, { length: 0, isInLine: false })).toEqual(engine),
)
