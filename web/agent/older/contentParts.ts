/** The little markup of the older chat's answers: "[[1]]" names a memo, "**" makes bold, "- " begins a list item. */
export type Part =
  | { kind: 'text' | 'bold'; text: string }
  | { kind: 'reference'; number: number }
  | { kind: 'list'; items: string[] }

/**
 * The dot stops at a line break, so bold must close on its own line; an unclosed "**" stays text.
 * A list item swallows the marks in its line.
 */
const MARK = /\[\[(\d+)\]\]|\*\*(.*?)\*\*|(?:^|\n)- (.+)/g

/**
 * Position is the end of the last mark; text between marks becomes a part of its own.
 */
export function contentParts(reply: string, hasReferences: boolean): Part[] {
  const parts: Part[] = []
  let position = 0
  const addTextUpTo = (end: number) =>
    end > position && parts.push({ kind: 'text', text: reply.slice(position, end) })

  for (const match of reply.matchAll(MARK)) {
    const [mark, digits, bold, item = ''] = match
    addTextUpTo(match.index)
    position = match.index + mark.length
    // Read after the text was added, so words between two items start a new list.
    const last = parts.at(-1)
    if (digits)
      parts.push(
        hasReferences ? { kind: 'reference', number: Number(digits) } : { kind: 'text', text: digits },
      )
    else if (bold !== undefined) parts.push({ kind: 'bold', text: bold })
    else if (last?.kind === 'list') last.items.push(item)
    else parts.push({ kind: 'list', items: [item] })
  }
  addTextUpTo(reply.length)
  return parts
}
