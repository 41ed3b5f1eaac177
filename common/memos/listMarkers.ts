/**
 * The markers of ordered lists. Browsers would draw their own, each in its way; cards, editor and copies show
 * these texts instead.
 */

type NumberText = string | number | null | undefined

/** Reads a number as lenient as HTML does: "3a" is 3. */
function readNumber(value: NumberText): number | undefined {
  const number = parseInt(String(value ?? ''), 10)
  return Number.isNaN(number) ? undefined : number
}

export interface ListNumbering {
  start?: NumberText
  reversed?: boolean
  /** The number that each item asks for, where it does. */
  itemValues?: readonly NumberText[]
}

/** One marker for each item: "1.", "2."… */
export function computeListMarkers({ start, reversed = false, itemValues = [] }: ListNumbering): string[] {
  let next = readNumber(start) ?? (reversed ? itemValues.length : 1)
  return itemValues.map((value) => {
    const number = readNumber(value) ?? next
    next = number + (reversed ? -1 : 1)
    return `${number}.`
  })
}

/**
 * Whether a number before a line of text counts lines: it follows the one before, also with words between them, or begins
 * a list with 1. Any other is a date or a page. As an item, "7. Mai" would be the 6th once a line above it is deleted.
 */
export const isItemNumber = (number: string, isFirst: boolean, before = 0): boolean =>
  number === String(before + 1) || (isFirst && number === '1')

/** Where a list starts, if it says so. A reversed list whose start is the usual 1 counts down to it. */
export function normalizeListStart(start: NumberText, reversed = false): number | undefined {
  const number = readNumber(start)
  return reversed && number === 1 ? undefined : number
}
