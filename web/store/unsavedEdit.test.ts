/*
 * Checks what becomes of a kept edit when it is read against the current version: it goes on,
 * waits as the earlier one, or is done.
 */
import { expect, test } from 'vitest'
import { isText } from '@common/checks'
import { readUnsavedEdit } from './unsavedEdit'

const draft = (over: string, text: string, earlier: string | null = null) => ({ over, text, earlier })

test.each([
  ['of the same document goes on', draft('old', 'mine'), 'old', draft('old', 'mine')],
  [
    'of an earlier document waits beside the new one',
    draft('old', 'mine'),
    'new',
    draft('new', 'new', 'mine'),
  ],
  [
    'that had not begun leaves the one before it waiting',
    draft('old', 'old', 'mine'),
    'new',
    draft('new', 'new', 'mine'),
  ],
  ['that was saved, though nobody heard of it, is done', draft('old', 'mine'), 'mine', draft('mine', 'mine')],
])('an edit %s', (_, kept, document, expected) => {
  // In the third case text equals over, so nothing was typed and 'mine' keeps its place.
  expect(readUnsavedEdit(JSON.stringify(kept), document, isText)).toEqual(expected)
})

test('an edit that an older client kept is not lost, and hides nothing', () => {
  // A bare text names no version it began with, so it waits.
  expect(readUnsavedEdit('# mine', 'new', isText)).toEqual(draft('new', 'new', '# mine'))
  expect(readUnsavedEdit(null, 'new', isText)).toBeNull()
})
