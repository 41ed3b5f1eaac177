/**
 * The rows of a list that was read anew, with those that left it while they are being edited: another device may have
 * deleted the memo, or taken away the tag whose list this is. They stand behind the row that they stood behind before.
 */
export function withEdited<Row>(
  before: readonly Row[],
  now: readonly Row[],
  keyOf: (row: Row) => unknown,
  edited: ReadonlySet<unknown>,
): readonly Row[] {
  const present = new Set(now.map(keyOf))
  if ([...edited].every((key) => present.has(key))) return now
  const rows = [...now]
  let place = 0
  for (const row of before) {
    const key = keyOf(row)
    if (!present.has(key) && edited.has(key)) rows.splice(place++, 0, row)
    else if (present.has(key)) place = rows.findIndex((other) => keyOf(other) === key) + 1
  }
  return rows
}
