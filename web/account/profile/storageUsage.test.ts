import { expect, test } from 'vitest'
import { storageUsage } from './storageUsage'

const GB = 1024 ** 3

test.each([
  [GB / 2, 0, '512.0 MB', 'normal'],
  [GB - 1, String(10 * GB), '1024.0 MB / 10.0 GB', 'normal'],
  [8 * GB, 10 * GB, '8.0 GB / 10.0 GB', 'warning'],
  [2 * GB, GB, '2.0 GB / 1.0 GB', 'danger'],
])('%s of %s bytes read %s', (used_storage, max_storage, text, level) => {
  expect(storageUsage({ used_storage, max_storage })).toMatchObject({ text, level })
})
