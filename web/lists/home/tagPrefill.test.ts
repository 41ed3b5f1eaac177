/*
 * Runs one table of cases through `withChosenTag`, each giving editor HTML, a tag or null, and the
 * HTML expected back.
 */
import { expect, test } from 'vitest'
import { withChosenTag } from './tagPrefill'

// The tag is plain text and the result is HTML, so `R&D` has to appear as `R&amp;D`.
test.each([
  ['an empty editor begins with the tag', '<p></p>', 'work', '<p>#work </p>'],
  ['another tag takes the place of the last one', '<p>#work </p>', 'R&D', '<p>#R&amp;D </p>'],
  ['what was written stays', '<p>#work </p><p>call Ana</p>', 'home', '<p>#home </p><p>call Ana</p>'],
  ['a text without a line of its own for tags stays', '<p>call Ana</p>', 'home', '<p>call Ana</p>'],
  ['without a tag nothing of it is left', '<p>#work </p>', null, ''],
  ['without a tag a text stays', '<p>#work call Ana</p>', null, '<p>#work call Ana</p>'],
])('%s', (_, html, tag, expected) => {
  expect(withChosenTag(html, tag)).toBe(expected)
})
