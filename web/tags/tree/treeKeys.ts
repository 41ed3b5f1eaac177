/** What the keys of a tree mean, from the row that has the focus. */
import type { TagRow } from '../tagTree'

/** The row to go to; "toggle" opens or closes the present one. */
export function treeMove(key: string, rows: readonly TagRow[], index: number): TagRow | 'toggle' | undefined {
  const row = rows[index]!
  const hasChildren = row.node.children.length > 0
  switch (key) {
    case 'ArrowDown':
      return rows[index + 1] ?? row
    case 'ArrowUp':
      return rows[index - 1] ?? row
    case 'Home':
      return rows[0]
    case 'End':
      return rows.at(-1)
    case 'ArrowRight':
      if (!hasChildren) return row
      return row.isOpen ? rows[index + 1] : 'toggle'
    case 'ArrowLeft':
      if (row.isOpen) return 'toggle'
      return rows.slice(0, index).findLast(({ level }) => level < row.level) ?? row
  }
}

/** The next row whose name begins with the typed character. */
export function typedRow(key: string, rows: readonly TagRow[], index: number): TagRow | undefined {
  if ([...key].length !== 1) return undefined
  const after = [...rows.slice(index + 1), ...rows.slice(0, index + 1)]
  return after.find(({ node }) => node.display.toLowerCase().startsWith(key.toLowerCase()))
}
