// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { parseOutOfSight } from './sanitize'
import { rewriteMarkup } from './rewriteMarkup'

test.each([
  ['a</br>b</p>c <3', 'a<br>b<br>c &lt;3'],
  ['<p>a<div>b</div>c<p>d', '<p>a</p><div>b</div>c<p>d</p>'],
  ['<b><p>a<p>b</b>c', '<p><b>a</b></p><p><b>b</b>c</p>'],
  [
    '<p><sup>a<p><b>b<td><i>c<td>d',
    '<p><sup>a</sup></p><p><b>b</b></p><table><tr><td><b><i>c</i></b></td><td><b>d</b></td></tr></table>',
  ],
  [
    '<ul><li>a<ul><li>b</ul><li><div>c<li>d</ul>',
    '<ul><li>a<ul><li>b</li></ul></li><li><div>c</div></li><li>d</li></ul>',
  ],
  ['<table>\n<tr>a<th>b</table>c', '<table>\n<tr><td>a</td><th>b</th></tr></table>c'],
  ['<table>\n<b>\n<tr><td>a', '<table>\n\n<tr><td><b>a</b></td></tr></table>'],
  ['<div><div>a</div/>b</div>c', '<div><div>a</div>b</div>c'],
  ['<p>a<u> </u>b</p>\n<u>\n<p>c</p></u>', '<p>a<u> </u>b</p>\n\n<p><u>c</u></p>'],
  ['<a href=x><p>a<p>b</a>', '<p><a href="x">a</a></p><p><a data-goes-on="" href="x">b</a></p>'],
  ['a<mask>b<form>c</form>d', 'ab<div>c</div>d'],
  ['<svg><path> <i>a</i>b', '<svg><path> </path></svg><i>a</i>b'],
  ['<a href=x></a><a href=y />a', '<a href="x"></a><a href="y">a</a>'],
  ['<svg>\n<g><path/></svg><style>a</style>b', '<svg>\n<g><path></path></g></svg>b'],
])('each element ends, and stands where it may: %s', (markup, rewritten) => {
  expect(rewriteMarkup(markup)).toBe(rewritten)
})

test.each(['<div>', '<ul><li>', '<table><tr><td>', '<p><svg><g>', '<b><blockquote>'])(
  'nothing stands deep in others: %s',
  (begin) => {
    const root = parseOutOfSight(rewriteMarkup(`${begin.repeat(2000)}a`))
    expect(root.querySelector(Array(90).fill('*').join('>'))).toBeNull()
    expect(root.textContent).toBe('a')
  },
)

test('a list stays one, however much its items say of their looks', () => {
  const list = `<ul>${`<li style="--a:${'0'.repeat(2000)}">a</li>`.repeat(900)}</ul>`
  expect(rewriteMarkup(list)).toBe(list)
})

const NAMES =
  'a b i sup font span ruby rt p div ul li dl dt h1 h2 pre table caption tr td th br hr img svg g path math video ' +
  'style template select form address details object defs legend'
const PIECES = NAMES.split(' ').flatMap((name) => [
  `<${name}>`,
  `</${name}>`,
  `<${name} x/>`,
  'a',
  ' ',
  '\n',
  '<!--',
])

test('no parser reads it in another way', () => {
  let seed = 1
  const next = (end: number) => (seed = (seed * 48_271) % 2_147_483_647) % end
  for (let round = 0; round < 5000; round++) {
    const markup = Array.from({ length: 3 + next(12) }, () => PIECES[next(PIECES.length)]).join('')
    const rewritten = rewriteMarkup(markup)
    expect(rewriteMarkup(rewritten), markup).toBe(rewritten)
    // Parsers add a part to each table, and take away the line feed that code begins with.
    const read = parseOutOfSight(rewritten).innerHTML.replace(/<\/?tbody>/g, '')
    expect(read, markup).toBe(rewritten.replace(/<pre[^>]*>\n/g, (tag) => tag.trim()))
  }
})
