/** Shows the tags in a memo's text as chips, and says which tag a chip stands for. */
import { ADDRESS_OR_TAG } from '@common/memos/tagRule'
import { element, replaceMatches, textRuns } from './nodes'

/** An address that stayed text may hold a "#" of its own. */
const TAGS = new RegExp(ADDRESS_OR_TAG, 'g')
const FORMATTING = new Set(['STRONG', 'U', 'MARK'])
/** A click on a longer one finds nothing. */
const LONGEST_TAG = 1000

/** The text that goes on right behind a node, through formatting alone: a tag may be bold in part. */
function textBehind(node: Node): string {
  let behind = ''
  for (let text = textAfter(node); text; text = textAfter(text)) {
    const [rest = ''] = /^[^\s#]*/.exec(text.data) ?? []
    behind += rest
    if (rest.length < text.length || behind.length > LONGEST_TAG) break
  }
  return behind
}

function textAfter(node: Node): Text | null {
  let place: Node | null = node
  while (place && !place.nextSibling)
    place = place.parentNode && FORMATTING.has(place.parentNode.nodeName) ? place.parentNode : null
  let next = place?.nextSibling
  while (next && FORMATTING.has(next.nodeName) && next.firstChild) next = next.firstChild
  return next?.nodeType === Node.TEXT_NODE ? (next as Text) : null
}

export function drawTags(root: HTMLElement): void {
  for (const text of textRuns(root)) {
    if (!text.data.includes('#')) continue
    const behind = textBehind(text)
    replaceMatches(text, TAGS, (match) => {
      const [tag] = match
      if (!tag.startsWith('#')) return null
      const chip = element(root, 'span', { class: 'tag', role: 'link', tabindex: '0' }, tag)
      const isAtEnd = match.index + tag.length === text.data.length
      if (behind && isAtEnd) chip.dataset.tag = tag + behind
      return [chip]
    })
  }
}

/** The path of a chip's tag, written like the tags of memo records: as it stands in markup. */
export function tagPathOf(chip: HTMLElement): string {
  const text = chip.ownerDocument.createElement('span')
  text.textContent = chip.dataset.tag ?? chip.textContent
  return text.innerHTML.replace(/^#/, '').replace(/\/$/, '')
}
