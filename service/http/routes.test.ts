import { expect, test } from 'vitest'
import { createRouter } from './routes'

test.each([
  ['GET /api/v1/memo', 'GET /api/v1/memo/'],
  ['GET /api/v1/memo/:slug', 'GET /api/v1/memo/:id'],
])('a route that is claimed twice fails at once: %s and %s', (first, second) => {
  const subjects = [{ account: { [first]: () => 1 } }, { visitor: { [second]: () => 2 } }]
  expect(() => createRouter(subjects)).toThrow('Two endpoints claim')
})
