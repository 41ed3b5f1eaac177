import type { IndexableType, Table } from 'dexie'

/**
 * The rows whose index holds one of the keys.
 *
 * This stands for the library's `anyOf`, which moves one cursor from key to key: the client's own web view
 * walks there row by row, through the whole table where the keys lie far apart.
 */
export async function rowsWith<Row, Key extends IndexableType>(
  table: Table<Row, Key>,
  index: string,
  keys: Iterable<IndexableType>,
): Promise<Row[]> {
  const rows = await Promise.all([...new Set(keys)].map((key) => table.where(index).equals(key).toArray()))
  return rows.flat()
}

/** Deletes the rows that `rowsWith` would answer. */
export async function deleteRowsWith<Row, Key extends IndexableType>(
  table: Table<Row, Key>,
  index: string,
  keys: Iterable<IndexableType>,
): Promise<void> {
  const found = await Promise.all(
    [...new Set(keys)].map((key) => table.where(index).equals(key).primaryKeys()),
  )
  const rows = found.flat()
  if (rows.length) await table.bulkDelete(rows)
}
