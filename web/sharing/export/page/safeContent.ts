/** A memo's markup for a page that runs from the disk: it runs nothing, stays in its block, and passes for no memo. */
import { escapeText } from '@common/memos/markup'
import { dropForeignLooks, parseOutOfSight, sanitizeMemoHtml } from '@web/content/text/sanitize'

/** An element that the editor writes, or else any "<". */
const PLAIN_TAG = /<(?:(\/?)(p|ul|ol|li|strong|u|mark)>|(br)>)?/g

/** Nearly all memos are just these elements, closed in their order. Sanitising takes a hundred times as long. */
function isPlain(markup: string): boolean {
  const open: string[] = []
  PLAIN_TAG.lastIndex = 0
  for (let match; (match = PLAIN_TAG.exec(markup));) {
    const [, isEnd, name, lineBreak] = match
    if (lineBreak) continue
    if (!name || (isEnd && open.pop() !== name)) return false
    if (!isEnd) open.push(name)
  }
  return open.length === 0
}

const MOST_ROUNDS = 4

export function safeContent(content: string): string {
  if (isPlain(content)) return content
  // What is left once an element is taken out may be read in another way: as closing the block around it, for
  // instance. Only markup that reads back as it was written is handed on.
  let markup = content
  for (let round = 0; round < MOST_ROUNDS; round++) {
    const root = parseOutOfSight(sanitizeMemoHtml(markup))
    dropForeignLooks(root)
    markup = root.innerHTML
    if (parseOutOfSight(markup).innerHTML === markup) return markup
  }
  return `<p>${escapeText(parseOutOfSight(markup).textContent)}</p>`
}
