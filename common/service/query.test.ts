import { expect, test } from 'vitest'
import { readQuery, writeQuery } from './query'
import { signParameters, type Parameters } from './signature'

test('what a query carries reads and signs as it was written', () => {
  const parameters: Parameters = {
    ids: [12, 7],
    one: ['北京 & 上海'],
    limit: 200,
    zero: 0,
    empty: '',
    off: false,
    none: null,
    on: true,
  }
  const arrived = readQuery(writeQuery(parameters))
  expect(arrived).toEqual({
    ids: ['12', '7'],
    one: ['北京 & 上海'],
    limit: '200',
    zero: '0',
    empty: '',
    on: 'true',
  })
  expect(signParameters(arrived, 'secret')).toBe(signParameters(parameters, 'secret'))
})
