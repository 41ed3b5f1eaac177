import { expect, test } from 'vitest'
import { uniteWords } from '@web/data'
import { Chance } from '../chance'
import { judge, linesIn } from './judge'
import { edit, htmlOf, newNote } from './notes'

/** Always the same ones, so that a failure is the fault of the last change. */
const [PAIRS, SEED] = [5000, 258_490]

test.each([
  ['a note', '</p><p>'],
  ['a list pasted from a web page', '<br>'],
])('two edits of %s are mostly united, and never give a line that nobody wrote', (_, between) => {
  const [copies, faults] = [[] as string[], [] as string[]]
  for (let pair = 0; pair < PAIRS; pair++) {
    const chance = new Chance(SEED + pair)
    const before = newNote(chance)
    const [one, other] = [edit(before, chance), edit(before, chance)]
    const texts = [before, one.note, other.note].map(htmlOf) as [string, string, string]
    const pasted = texts.map((text) => text.replaceAll('</p><p>', between)) as typeof texts
    const united = uniteWords(...pasted)?.replaceAll(between, '</p><p>') ?? null
    const told = [...texts, united ?? ''].map((text) => linesIn(text).join(' / ')).join('\n')
    if (united === null) copies.push(told)
    else
      for (const { fault, what } of judge(before, one.note, other.note, united))
        faults.push(`${fault}: ${what}\n${told}`)
  }
  // A line that was moved and changed, and deleted by the other, may come back.
  expect(faults.filter((fault) => !/^(lost|doubled)/.test(fault))).toEqual([])
  expect(faults.length).toBeLessThan(PAIRS / 1000)
  expect(copies.length).toBeLessThan(PAIRS / 5)
})
