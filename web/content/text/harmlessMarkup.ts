/**
 * What others wrote, as markup that runs nothing, leads nowhere by itself, stays in its block and brings no looks of its
 * own. Whatever shows a memo's markup begins with it, and adds its own tags and links afterwards.
 */
import { IMAGE_REF_CLASS } from '@common/memos/imageRefs'
import { escapeText } from '@common/memos/markup'
import { parseOutOfSight, sanitizeMemoHtml } from './sanitize'

/** What an element of a text says about itself. With anything else it could look like a part of the client, or act as one. */
const MEANINGS = new Set(
  'href slug dir lang start reversed value type checked disabled colspan rowspan open'.split(' '),
)
/** A drawing is made of attributes. These are not of that kind, or let it reach out of its frame. */
const NO_SHAPE =
  /^(?:class|style|id|role|lang|overflow|tabindex|hidden|inert|popover|target|download)$|^(?:data|aria)-/

/** How texts look is ours to say: what one brings from elsewhere could cover it, or vanish in the dark theme. */
function dropForeignLooks(root: ParentNode): void {
  for (const element of root.querySelectorAll('*')) {
    if (!element.attributes.length) continue
    const isDrawn = element.namespaceURI === 'http://www.w3.org/2000/svg'
    const isReference = element.matches(`a.${IMAGE_REF_CLASS}`)
    for (const { name } of [...element.attributes]) {
      const stays = isDrawn
        ? !NO_SHAPE.test(name)
        : MEANINGS.has(name) || (isReference && name === 'data-seq')
      if (!stays) element.removeAttribute(name)
    }
    if (isReference) element.setAttribute('class', IMAGE_REF_CLASS)
  }
}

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

export function harmlessMarkup(content: string): string {
  if (isPlain(content)) return content
  // What is left once something is taken out may be read in another way: as closing the block around it, or as an
  // element where a text was. Only markup that reads back as it was written, with nothing more to take out, is handed on.
  let markup = sanitizeMemoHtml(content)
  for (let round = 0; round < MOST_ROUNDS; round++) {
    const root = parseOutOfSight(markup)
    dropForeignLooks(root)
    if (root.innerHTML === markup) return markup
    markup = sanitizeMemoHtml(root.innerHTML)
  }
  return `<p>${escapeText(parseOutOfSight(markup).textContent)}</p>`
}
