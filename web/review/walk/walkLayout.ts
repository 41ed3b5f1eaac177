/** Where the nodes of a walk stand and how the lines between them run, in pixels at scale 1. */
import type { WalkNode, WalkTree } from './walkTree'

export interface Point {
  x: number
  y: number
}

export interface Box extends Point {
  width: number
  height: number
}

export const WIDE = { nodeWidth: 260, focusedWidth: 340, columnGap: 160 }
export const NARROW = { nodeWidth: 180, focusedWidth: 260, columnGap: 80 }
const SIBLING_GAP = 16
const CORNER_RADIUS = 8

/** The tree grows to the right. Each column is centred on the node that it comes from. */
export function layOut(tree: WalkTree, sizes: typeof WIDE, heightOf: (node: WalkNode) => number) {
  const boxes = new Map<WalkNode, Box>()
  for (const column of tree.columns.value) {
    const parent = column[0]?.parent && boxes.get(column[0].parent)
    const total = column.reduce((sum, node) => sum + heightOf(node) + SIBLING_GAP, -SIBLING_GAP)
    const x = parent ? parent.x + parent.width + sizes.columnGap : 0
    let y = parent ? parent.y + (parent.height - total) / 2 : 0
    for (const node of column) {
      const width = node === tree.focused.value ? sizes.focusedWidth : sizes.nodeWidth
      boxes.set(node, { x, y, width, height: heightOf(node) })
      y += heightOf(node) + SIBLING_GAP
    }
  }
  return boxes
}

/** The line from the middle of a parent's right edge to that of its child's left one, as an SVG path. */
export function calcPathD(parent: Box, child: Box): string {
  const [x1, y1] = [parent.x + parent.width, parent.y + parent.height / 2]
  const [x2, y2] = [child.x, child.y + child.height / 2]
  const middle = (x1 + x2) / 2
  const rise = y2 - y1
  const radius = Math.min(CORNER_RADIUS, Math.abs(rise) / 2, Math.max(0, Math.abs(middle - x1) - 2))
  if (Math.abs(rise) < 2) return `M${x1} ${y1}L${x2} ${y2}`
  if (radius < 1) return `M${x1} ${y1}H${middle}V${y2}H${x2}`
  const turn = radius * Math.sign(rise)
  return (
    `M${x1} ${y1}H${middle - radius}Q${middle} ${y1} ${middle} ${y1 + turn}` +
    `V${y2 - turn}Q${middle} ${y2} ${middle + radius} ${y2}H${x2}`
  )
}
