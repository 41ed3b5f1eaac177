/**
 * The rows of a list that was read anew, with those in which somebody writes where they stood among the others. Another
 * device may have deleted such a memo, taken away the tag whose list this is, or edited it too, which moves it in a list
 * by edits.
 */
export function keepWritten<Row>(
  before: readonly Row[],
  now: readonly Row[],
  keyOf: (row: Row) => unknown,
  written: ReadonlySet<unknown>,
): readonly Row[] {
  const staying = written.size
    ? before.flatMap((row, place) => (written.has(keyOf(row)) ? [{ key: keyOf(row), row, place }] : []))
    : []
  if (!staying.length) return now
  const former = placesOf(before, keyOf)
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

/** The keys of the rows that stand on the other side of one in which somebody writes. */
export function changedSides<Row>(
  before: readonly Row[],
  now: readonly Row[],
  keyOf: (row: Row) => unknown,
  written: ReadonlySet<unknown>,
): readonly unknown[] {
  const former = placesOf(before, keyOf)
  const current = placesOf(now, keyOf)
  const staying = [...written].filter((key) => former.has(key) && current.has(key))
  if (!staying.length) return []
  return [...current.keys()].filter(
    (key) =>
      former.has(key) &&
      staying.some(
        (other) => former.get(key)! < former.get(other)! !== current.get(key)! < current.get(other)!,
      ),
  )
}

const placesOf = <Row>(rows: readonly Row[], keyOf: (row: Row) => unknown) =>
  new Map(rows.map((row, place) => [keyOf(row), place]))

/**
 * Where fewest of the others, given by their former places, have changed sides. Between two such places it is the lower
 * one: what moves in a list mostly moves to its top.
 */
function placeAmong(others: readonly (number | undefined)[], place: number): number {
  let [best, least, changed] = [0, 0, 0]
  others.forEach((other, index) => {
    if (other === undefined) return
    changed += other < place ? -1 : 1
    if (changed <= least) [best, least] = [index + 1, changed]
  })
  return best
}
