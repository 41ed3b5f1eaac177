import { expect, test } from 'vitest'
import { textsBetween, uniteWords } from './uniteWords'

test.each([
  ['milk', 'milk, eggs', 'milk, oat milk', 'milk, oat milk, eggs', 'both add a word'],
  ['milk', 'milk</p><p>eggs', 'milk</p><p>oat milk', 'milk</p><p>eggs</p><p>oat milk', 'or a line'],
  ['milk', 'milk, eggs', 'milk</p><p>jam', 'milk, eggs</p><p>jam', 'or one a word and one a line'],
  ['milk and eggs', 'milk and ten eggs', 'oat milk and eggs', 'oat milk and ten eggs', 'each in its place'],
  [
    'tea <b>and</b> jam',
    '<b>and</b> jam',
    'tea <b>and</b> <i>plum</i> jam',
    '<b>and</b> <i>plum</i> jam',
    'markup',
  ],
  [
    '今天很好',
    '今天很好和鸡蛋',
    '买面包今天很好',
    '买面包今天很好和鸡蛋',
    'words without blanks between them',
  ],
  ['tea', 'eggs</p><p>tea', 'green tea', 'eggs</p><p>green tea', 'a new line above a line that goes on'],
  ['jam</p><p>tea', 'tea', 'jam</p><p>green tea', 'green tea', 'or a line less'],
  ['milk ', 'milk eggs', 'milk jam ', 'milk jam eggs', 'behind a blank'],
  ['milk ', 'milk eggs', 'milk jam', null, 'but never as one word'],
  ['', 'eggs', 'jam', null, 'also in an empty line'],
  ['tea at 3', 'tea at 3:30', 'tea at 3 with Bo', null, 'nor behind another word than it was written to'],
  [
    'hotel<br>train<br>map',
    'hotel<br>museum<br>train<br>map',
    'hotel<br>x train<br>map',
    'hotel<br>museum<br>x train<br>map',
    'a tick in a pasted list',
  ],
  [
    'home</p><p>tea<br>oat',
    'home</p><p>tea<br>oat</p><p>jam',
    'home</p><p><strong>tea<br>oat</strong>',
    'home</p><p><strong>tea<br>oat</strong></p><p>jam',
    'or bold words there',
  ],
  [
    '<code>milk<br>eggs</code>',
    'milk<br><code>eggs</code>',
    '<code>milk</code><br>eggs',
    null,
    'no format is torn at a break',
  ],
  [
    'tea<br/>oat</p><p>jam',
    'tea<br/>oat</p><p>jam</p><p>figs',
    'tea<br/>oat</p><p>x jam',
    'tea<br/>oat</p><p>x jam</p><p>figs',
    'a break that an import wrote stays in its line',
  ],
  ['milk', 'milk', 'cream', 'cream', 'only the other side wrote'],
  ['milk', 'cream', 'oat milk', null, 'both change one'],
  ['2 eggs', '25 eggs', '27 eggs', null, 'also by a part of it'],
  ['milk', 'milk, eggs', 'cream', null, 'one goes on behind a word that the other changes'],
  ['milk', 'milk, eggs, jam', 'milk, eggs', null, 'the other side has stored what was written here'],
  ['milk', 'milk, egg', 'milk, eggs', null, 'also words that are taken back again'],
])('"%s" becomes "%s" here and "%s" there: "%s", %s', (before, ours, theirs, expected, _) => {
  const [base, own, other] = [before, ours, theirs].map((text) => `<p>${text}</p>`)
  expect(uniteWords(base!, own!, other!)).toBe(expected && `<p>${expected}</p>`)
})

const note = (lines: string) => `<p>${lines.replaceAll(' / ', '</p><p>')}</p>`

test.each([
  [
    'hotel / train',
    'hotel / museum / train',
    'hotel / x train',
    'hotel / museum / x train',
    'a tick keeps its line',
  ],
  [
    'tea / jam / oat',
    'tea 1 / jam / oat 2',
    'tea / jam 3 / oat',
    'tea 1 / jam 3 / oat 2',
    'around a line of the other',
  ],
  [
    'tea',
    'tea / jam',
    'tea / jam / oat',
    'tea / jam / oat',
    'what the other side has already stands there once',
  ],
  [
    'buy tea / jam',
    'x buy tea now / jam',
    'buy tea / oat / jam',
    'x buy tea now / oat / jam',
    'a new line stays below the one it was written to',
  ],
  [
    'Call Anna / Call Emma',
    'Call Anna x / Call Emma x',
    'Call Anna / Call Emma x',
    'Call Anna x / Call Emma x',
    'both tick lines that are alike',
  ],
  [
    'pay the rent for May / pay the rent for June / pay the rent for July / pay the rent for August',
    'pay the rent for June / pay the rent for May / pay the rent for August / pay the rent for July',
    'pay the rent for May / pay the rent for June / x pay the rent for July / pay the rent for August',
    null,
    'no tick gets to another line where they were sorted',
  ],
  ['at 12:15', 'at 12:45', 'at 13:15', null, 'no time that nobody wrote'],
  ['on 2026-12-25', 'on 2026-12-27', 'on 2026-11-25', null, 'nor a date'],
  ['buy milk', 'buy eggs', 'x buy milk', null, 'a tick is for the thing that was bought'],
  ['tea / jam', 'tea', 'tea / plum jam', null, 'nobody deletes what they have not read'],
  ['tea / jam', 'jam', 'tea', null, 'nor what the other one left'],
  ['tea / jam', 'tea jam', 'tea oat / jam', null, 'lines that were joined are others'],
  ['tea / jam', 'jam / tea', 'jam', null, 'one that was moved is not gone'],
])('"%s" becomes "%s" here and "%s" there: "%s", %s', (before, ours, theirs, expected, _) => {
  expect(uniteWords(note(before), note(ours), note(theirs))).toBe(expected && note(expected))
})

const item = (line: string, below = '') => `<li><p>${line}</p>${below}</li>`
const bullets = (...items: string[]) => `<ul>${items.join('')}</ul>`
const numbers = (...lines: string[]) =>
  `<ol>${lines.map((line, at) => `<li data-list-marker="${at + 1}."><p>${line}</p></li>`).join('')}</ol>`
const [home, party, cake, candles] = ['home', 'party', 'cake', 'candles'].map((line) => item(line)) as [
  string,
  string,
  string,
  string,
]

test.each([
  [
    'new items are counted',
    numbers('tea', 'jam'),
    numbers('tea', 'oat', 'jam'),
    numbers('tea', 'jam', 'rice'),
    numbers('tea', 'oat', 'jam', 'rice'),
  ],
  [
    'a new item joins the list, whatever the other side has made of that',
    bullets(home, party),
    numbers('home', 'party'),
    bullets(cake, home, candles, party),
    numbers('cake', 'home', 'candles', 'party'),
  ],
  [
    'an item below another one stays there',
    bullets(home, item('party', bullets(cake))),
    bullets(item('x home'), item('party', bullets(cake))),
    bullets(home, item('party', bullets(cake, candles))),
    bullets(item('x home'), item('party', bullets(cake, candles))),
  ],
  [
    'and does not slip below the next one',
    bullets(home, party),
    bullets(home),
    bullets(home, item('party', bullets(cake))),
    null,
  ],
  [
    'words that look like markup stay',
    note('a data-list-marker="1." here / tea'),
    note('a data-list-marker="1." here / tea / jam'),
    note('oat / a data-list-marker="1." here / tea'),
    note('oat / a data-list-marker="1." here / tea / jam'),
  ],
  [
    'markup that is more than lines stays as it is',
    '<h1>tea</h1>',
    '<h1>tea</h1><p>jam</p>',
    '<h1>oat</h1>',
    null,
  ],
])('%s', (_, before, ours, theirs, expected) => expect(uniteWords(before, ours, theirs)).toBe(expected))

test('a long text of which much has changed does not stall its editor', () => {
  const lines = Array.from({ length: 3000 }, (_, at) => `tea ${at}`)
  const ticked = lines.map((line, at) => (at % 10 ? line : `x ${line}`)).join(' / ')
  const texts = textsBetween(note(lines.join(' / ')), note(ticked))
  expect(texts.length).toBeLessThan(10)
  expect(texts.at(-1)).toBe(note(ticked))
})
