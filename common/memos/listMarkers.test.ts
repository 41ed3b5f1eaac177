import { expect, test } from 'vitest'
import { computeListMarkers, normalizeListStart, type ListNumbering } from './listMarkers'

const three = [null, null, null]

test.each<[ListNumbering, string]>([
  [{ itemValues: three }, '1. 2. 3.'],
  [{ itemValues: three, start: 5 }, '5. 6. 7.'],
  [{ itemValues: three, start: 'abc' }, '1. 2. 3.'],
  [{ itemValues: three, reversed: true }, '3. 2. 1.'],
  [{ itemValues: three, reversed: true, start: '2' }, '2. 1. 0.'],
  [{ itemValues: three, reversed: true, start: normalizeListStart(1, true) }, '3. 2. 1.'],
  [{ itemValues: ['', '10a', undefined] }, '1. 10. 11.'],
])('markers of %o', (numbering, markers) => expect(computeListMarkers(numbering).join(' ')).toBe(markers))
