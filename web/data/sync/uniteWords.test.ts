import { expect, test } from 'vitest'
import { uniteWords } from './uniteWords'

test.each([
  ['milk', 'milk, eggs', 'milk, oat milk', 'milk, oat milk, eggs', 'both add a word'],
  ['milk', 'milk</p><p>eggs', 'milk</p><p>oat milk', 'milk</p><p>oat milk</p><p>eggs', 'or a line'],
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
