/** What is wrong with a table of notes, in words by which its owner can mend it. */
import { type CsvTable, excerptOf, hasSurplusCells } from '@common/import/csv'
import { ImportProblem } from './problems'

export function problemOf({ header, lines, brokenQuote }: CsvTable): ImportProblem | undefined {
  if (brokenQuote) return new ImportProblem('brokenQuote', brokenQuote)
  const split = lines.find((cells) => hasSurplusCells(header, cells))
  return split && new ImportProblem('surplusCells', { text: excerptOf(split.join(',')) })
}
