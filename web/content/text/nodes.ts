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

/** Puts what `draw` makes of each match in its place; null leaves the match as text. */
export function replaceMatches(
  text: Text,
  pattern: RegExp,
  draw: (match: RegExpExecArray) => (Node | string)[] | null,
): void {
  const parts: (Node | string)[] = []
  let end = 0
  for (const match of text.data.matchAll(pattern)) {
    const drawn = draw(match)
    if (!drawn) continue
    parts.push(text.data.slice(end, match.index), ...drawn)
    end = match.index + match[0].length
  }
  if (parts.length) text.replaceWith(...parts.filter((part) => part !== ''), text.data.slice(end))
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
