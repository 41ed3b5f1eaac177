import { expect, test } from 'vitest'
import { readDraft } from './memoryFiles'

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
])('an edit %s', (_, kept, document, expected) => {
  expect(readDraft(JSON.stringify(kept), document)).toEqual(expected)
})

test('an edit that an older client kept is not lost, and hides nothing', () => {
  expect(readDraft('# mine', 'new')).toEqual(draft('new', 'new', '# mine'))
  expect(readDraft(null, 'new')).toBeNull()
})
