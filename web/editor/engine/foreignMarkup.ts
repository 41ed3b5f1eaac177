/**
 * Memos from elsewhere hold markup that the editor has no node for. Its looks may go, its words and addresses may not:
 * it is spelled out as text before the editor reads it.
 */
import { IMAGE_REF_CLASS } from '@common/memos/imageRefs'
import { isUnsafeAddress } from '@web/content/text/sanitize'
import { isBlock } from '@web/content/text/whiteSpace'

function spellLink(link: Element): void {
  const address = link.getAttribute('href')!.trim()
  const words = link.textContent.trim()
  if (address && !isUnsafeAddress(address) && !words.includes(address))
    link.append(words ? ` (${address})` : address)
}

const wordsOf = (neighbour: Node | null) => (isBlock(neighbour) ? '' : (neighbour?.textContent ?? ''))

/** Apart from the words around it, which else would become a part of the address. */
function spellMedium(medium: Element): void {
  const address = (medium.getAttribute('src') || medium.querySelector('source')?.getAttribute('src')) ?? ''
  const before = /\S$/.test(wordsOf(medium.previousSibling)) ? ' ' : ''
  const behind = /^\S/.test(wordsOf(medium.nextSibling)) ? ' ' : ''
  medium.replaceWith(before + address + behind)
}

export function spellOutForeignMarkup(root: HTMLElement): void {
  const all = (selector: string) => root.querySelectorAll(selector)
  function wrapped(name: string, ...content: (Node | string)[]) {
    const element = root.ownerDocument.createElement(name)
    element.append(...content)
    return element
  }
  all('img, video, audio, iframe, embed').forEach(spellMedium)
  all(`a[href]:not(.${IMAGE_REF_CLASS})`).forEach(spellLink)
  for (const heading of all('h1, h2, h3, h4, h5, h6'))
    heading.replaceWith(wrapped('p', wrapped('strong', ...heading.childNodes)))
  for (const rule of all('hr')) rule.replaceWith(wrapped('p', '- - -'))
  for (const box of all('input[type=checkbox i]'))
    box.replaceWith(box.hasAttribute('checked') ? '[x]' : '[ ]')
}
