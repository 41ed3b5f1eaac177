import { expect, test } from 'vitest'
import { detectImageRef } from './imageRefs'

test.each([
  ['见图3', undefined, 3, { seq: 3, text: '图3' }],
  ['图 3', '，', 3, { seq: 3, text: '图 3' }],
  ['图\u00A03', ' ', 3, { seq: 3, text: '图\u00A03' }],
  ['图十', undefined, 10, { seq: 10, text: '图十' }],
  ['图3', 'a', 3, null],
  ['图1', '0', 3, null],
  ['图4', undefined, 3, null],
  ['图0', undefined, 3, null],
  ['图12', undefined, 18, null],
  ['图1', undefined, 0, null],
])('%s before %s with %i pictures', (text, next, count, reference) =>
  expect(detectImageRef(text, next, count)).toEqual(reference),
)
