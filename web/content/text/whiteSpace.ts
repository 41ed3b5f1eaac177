/**
 * Spaces in a memo are the user's, and are shown as they stand. Line feeds in its markup are not: other programs write
 * them to make their HTML readable.
 */
const BLOCK =
  /^(?:P|DIV|UL|OL|LI|H[1-6]|HR|PRE|BLOCKQUOTE|TABLE|THEAD|TBODY|TR|TD|TH|DL|DT|DD|SECTION|ARTICLE|FIGURE)$/

export const isBlock = (node: Node | null) => !!node && BLOCK.test(node.nodeName)

/** Whether a line begins or ends there anyway. */
const isLineEdge = (text: Text, neighbour: Node | null) =>
  neighbour ? neighbour.nodeName === 'BR' || isBlock(neighbour) : isBlock(text.parentNode)

function textsOutsideCode(root: HTMLElement): Text[] {
  const walker = root.ownerDocument.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode())
    if (!walker.currentNode.parentElement?.closest('pre')) texts.push(walker.currentNode as Text)
  return texts
}

/** Takes out the white space beside breaks and blocks, which would make a further line. */
export function dropSpaceBetweenLines(root: HTMLElement): void {
  for (const text of textsOutsideCode(root)) {
    const { previousSibling: before, nextSibling: behind } = text
    if (isLineEdge(text, before)) text.data = text.data.replace(/^[ \t]*\n[ \t\n]*/, '')
    if (isLineEdge(text, behind) && text.data.includes('\n'))
      text.data = text.data.replace(/(?<![ \t\n])([ \t]*)\n[ \t\n]*$/, '$1')
    if ((isBlock(before) || isBlock(behind)) && /^[ \t]*$/.test(text.data)) text.remove()
  }
}

/** Lets the line feeds within a line be the spaces that they are in HTML. */
export function joinSourceLines(root: HTMLElement): void {
  for (const text of textsOutsideCode(root)) text.data = text.data.replace(/\n[ \t\n]*/g, ' ')
}
