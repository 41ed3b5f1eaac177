/*
 * Checks where an excerpt starts.
 */
import { expect, test } from 'vitest'
import { excerpt } from './quickSearch'

// The emoji puts the hit at 40; a cut at 10 would split its surrogate pair, so it moves to 9.
test.each([
  ['a short lead stays whole', '<p>one</p><p>two hit</p>', ' one  two hit '],
  ['a long one is cut', `${'x'.repeat(40)}hit`, `...${'x'.repeat(30)}hit`],
  ['no character is cut', `${'x'.repeat(9)}🌱${'x'.repeat(29)}hit`, `...🌱${'x'.repeat(29)}hit`],
  ['no entity is cut', `${'x'.repeat(9)}&amp;${'x'.repeat(28)}hit`, `...&amp;${'x'.repeat(28)}hit`],
])('%s', (_what, content, shown) => expect(excerpt(content, 'Hit')).toBe(shown))
