import { expect, test } from 'vitest'
import { signParameters, textDigest } from './signature'

test('the signature covers all that travels, in one order', () => {
  const text = 'api_key=kovra_web&count=0&slug=abc&tags[]=a&tags[]=b'
  const parameters = {
    tags: ['b', 'a'],
    slug: 'abc',
    count: 0,
    api_key: 'kovra_web',
    empty: '',
    off: false,
    none: undefined,
  }
  expect(signParameters(parameters, 'secret')).toBe(textDigest(`${text}secret`))
  expect(parameters.tags).toEqual(['b', 'a'])
})
