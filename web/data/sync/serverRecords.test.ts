import { expect, test } from 'vitest'
import { memoFromService } from './serverRecords'

test('a memo that is only a picture is read, and an answer without a memo is not', () => {
  const files = [{ id: 1, type: 'image' }]
  expect(memoFromService({ slug: 'a', content: null, files }, 0)).toMatchObject({
    content: '',
    file_ids: [1],
  })
  for (const answer of [null, {}, { slug: 'a' }, { slug: '', content: 'text' }])
    expect(memoFromService(answer, 0)).toBeNull()
})
