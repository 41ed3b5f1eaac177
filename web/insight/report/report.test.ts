// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { MemoLinkConverter } from './memoLinkConverter'
import { blocksOf, renderReport } from './renderReport'

/**
 * Parses the markup into an element, so that the cases compare visible words and icon numbers.
 */
function drawn(text: string) {
  const element = document.createElement('div')
  element.innerHTML = renderReport(text)
  return element
}

// Round and square brackets may be mixed, and a stray "]" before "。" is dropped.
test.each([
  ['见[MEMO](3)。', '见。', ['3']],
  ['[MEMO](5)]。', '。', ['5']],
  ['a [MEMO][1] b [MEMO](2]', 'a  b', ['1', '2']],
  ['- **lead** [MEMO](7)', 'lead', ['7']],
])('references become icons: %s', (text, words, numbers) => {
  const report = drawn(text)
  expect(report.textContent?.trim()).toBe(words)
  expect(
    [...report.querySelectorAll<SVGElement>('.memo-reference svg')].map(({ dataset }) => dataset.href),
  ).toEqual(numbers)
})

test.each([
  ['a,[MEMO](1),,b', 'a,b'],
  ['a[MEMO](1),[MEMO](2),b', 'ab'],
])('a copy has no references: %s', (text, copy) => expect(MemoLinkConverter.removeLinks(text)).toBe(copy))

// Step 1 stops at every half-written line, while 1000 exceeds the length and brings the whole text
// at once.
test.each([1, 25, 1000])('a report reads the same in blocks as in one piece, typed %i at a time', (step) => {
  // Has blank lines inside a list and a code fence, where a cut would change how the rest is read.
  const text =
    '# Title\n\nText\nmore\n\n1. one\n\n2. two\n\n   within\n\n```\ncode\n\nstill\n```\n\n> quote\n\n| a |\n| - |\n| b |\n\nEnd'
  let blocks: string[] = []
  for (let length = step; length < text.length + step; length += step) {
    const earlier = blocks
    blocks = blocksOf(text.slice(0, length), earlier)
    // Compares by position, so a block that was settled and then changed counts as new.
    expect(blocks.filter((block, index) => block !== earlier[index]).length).toBeLessThanOrEqual(2)
  }
  // Without this, a blocksOf that never cuts would pass.
  expect(blocks.length).toBeGreaterThan(1)
  expect(blocks.map(renderReport).join('')).toBe(renderReport(text))
})
