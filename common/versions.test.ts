import { expect, test } from 'vitest'
import { compareAppVersions, compareDottedVersions } from './versions'

test.each([
  ['5.6', '5.6.0', 0],
  ['5.10.0', '5.9.9', 1],
  ['5.6.3', '5.6.4', -1],
  ['', '5.6.4', 0],
])('%j compared with %j gives %i', (a, b, expected) => {
  expect(compareDottedVersions(a, b)).toBe(expected)
})

test.each([
  ['5.26.121', '5.26.122', 1, 'OPEN_PART_UPDATE'],
  ['5.26.121', '6.0.0', 1, 'OPEN_ALL_UPDATE'],
  ['5.26.121', '5.27.0-beta.1', 0, 'NO_UPDATE'],
  ['5.27.0-beta.2', '5.27.0-beta.10', 1, 'OPEN_PART_UPDATE'],
  ['5.26.121', '5.26.121', 0, 'NO_UPDATE'],
])('from %s to %s: %i, %s', (current, latest, code, type) => {
  expect(compareAppVersions(current, latest)).toEqual({ code, type })
})
