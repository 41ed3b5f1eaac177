/** Small steps on parsed memo markup. */

/**
 * The texts between markup, in their order. A text before the first element of a memo or after its last one
 * was written by no editor, and stays as it is.
 */
export function textRuns(root: HTMLElement): Text[] {
  const walker = root.ownerDocument.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode()) {
    const text = walker.currentNode as Text
    if (text.parentNode !== root || (text.previousSibling && text.nextSibling)) texts.push(text)
  }
  return texts
}

/** `node.replaceWith(...parts)` fails where there are a hundred thousand. */
export function replaceNode(node: ChildNode, parts: Iterable<Node | string>): void {
  const fragment = node.ownerDocument!.createDocumentFragment()
  for (const part of [...parts]) if (part !== '') fragment.append(part)
  node.replaceWith(fragment)
}

/** So many links, tags or hits are drawn in one text. Each costs as much as a paragraph; the others stay text. */
export const MOST_DRAWN = 1000

/** Puts what `draw` makes of each match in its place; null leaves the match as text. */
export function replaceMatches(
  text: Text,
  pattern: RegExp,
  draw: (match: RegExpExecArray) => (Node | string)[] | null,
): void {
  const parts: (Node | string)[] = []
  let end = 0
  let count = 0
  for (const match of text.data.matchAll(pattern)) {
    const drawn = draw(match)
    if (!drawn) continue
    parts.push(text.data.slice(end, match.index), ...drawn)
    end = match.index + match[0].length
    if (++count === MOST_DRAWN) break
  }
  if (parts.length) replaceNode(text, [...parts, text.data.slice(end)])
}

export function element(
  owner: Node,
  name: string,
  attributes: Record<string, string>,
  ...content: (Node | string)[]
): HTMLElement {
  const node = owner.ownerDocument!.createElement(name)
  for (const [attribute, value] of Object.entries(attributes)) node.setAttribute(attribute, value)
  node.append(...content)
  return node
}
