import { expect, test } from 'vitest'
import { createMemoSource, type MemoSource } from './memoSource'

let now = 1000
const wait = (seconds: number) => (now += seconds * 1000)

test.each<[string, (source: MemoSource) => void, number, 'human' | 'paste']>([
  ['typed', (source) => source.markManualEdit(), 500, 'human'],
  ['pasted', (source) => source.markPasteCaptured(), 5, 'paste'],
  ['typed, then pasted', (source) => (source.markManualEdit(), source.markPasteCaptured()), 9, 'paste'],
  ['pasted, then changed', (source) => (source.markPasteCaptured(), source.markManualEdit()), 9, 'human'],
  ['there within a second', (source) => (source.begin(), wait(1)), 50, 'paste'],
  ['there at once, but short', (source) => (source.begin(), wait(1)), 49, 'human'],
  ['there slowly', (source) => (source.begin(), wait(60)), 50, 'human'],
])('a text that was %s', (_how, happen, length, from) => {
  const source = createMemoSource(() => now)
  happen(source)
  expect(source.getMemoFrom(length)).toBe(from)
  source.reset()
  expect(source.getMemoFrom(length)).toBe('human')
})
