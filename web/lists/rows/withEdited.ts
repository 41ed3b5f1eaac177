/**
 * The rows of a list that was read anew, with those that are being edited where they stood among the others. Another
 * device may have deleted such a memo, taken away the tag whose list this is, or edited it too, which moves it in a list
 * by edits: an editor that is moved in the page loses the focus in the middle of a word.
 */
export function withEdited<Row>(
  before: readonly Row[],
  now: readonly Row[],
  keyOf: (row: Row) => unknown,
  edited: ReadonlySet<unknown>,
): readonly Row[] {
  const staying = before.flatMap((row, place) =>
    edited.has(keyOf(row)) ? [{ key: keyOf(row), row, place }] : [],
  )
  if (!staying.length) return now
  const former = new Map(before.map((row, place) => [keyOf(row), place]))
  const current = new Map(now.map((row) => [keyOf(row), row]))
  const rows = now.filter((row) => !staying.some(({ key }) => key === keyOf(row)))
  for (const { key, row, place } of staying)
    rows.splice(
      placeAmong(
        rows.map((other) => former.get(keyOf(other))),
        place,
      ),
      0,
      current.get(key) ?? row,
    )
  return rows
}

/** Where fewest of the others, given by their former places, have changed sides. */
function placeAmong(others: readonly (number | undefined)[], place: number): number {
  let [best, least, changed] = [0, 0, 0]
  others.forEach((other, index) => {
    if (other !== undefined) changed += other < place ? -1 : 1
    if (changed < least) [best, least] = [index + 1, changed]
  })
  return best
}
