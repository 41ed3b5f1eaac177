/** The HTML that memos and drafts are stored as, and how long they are. */
import { DOMSerializer, Fragment, type Node } from '@tiptap/pm/model'
import { withoutMarkup } from '@common/memos/markup'

export { MOST_CHARACTERS } from '@common/memos/markup'

const markups = new WeakMap<Node, string>()

/**
 * The document as HTML. Drafts are written with every key: what a key did not touch is not serialised again.
 */
export function documentHtml(doc: Node): string {
  let html = ''
  /** A new one for each block would take most of the time. */
  let holder: HTMLElement | undefined
  doc.forEach((block) => {
    let markup = markups.get(block)
    if (markup === undefined) {
      holder ??= document.implementation.createHTMLDocument().createElement('div')
      holder.replaceChildren(
        DOMSerializer.fromSchema(doc.type.schema).serializeFragment(Fragment.from(block)),
      )
      markup = holder.innerHTML
      markups.set(block, markup)
    }
    html += markup
  })
  return html
}

const lengths = new WeakMap<Node, number>()

/** How many characters a document holds, without breaks. */
export function textLength(node: Node): number {
  if (node.isText) return node.text!.length
  if (node.isLeaf) return node.type.spec.leafText?.(node).length ?? 0
  let length = lengths.get(node)
  if (length === undefined) {
    length = 0
    node.forEach((child) => (length! += textLength(child)))
    lengths.set(node, length)
  }
  return length
}

/** What a memo with this document is stored as. */
export const memoContent = (html: string): string =>
  html
    .replace(/<p><\/p>$/, '')
    // Chinese keyboards write this sign where a tag is meant.
    .replace('＃', '#')
    .replaceAll('&nbsp;', ' ')

export const characterCount = (html: string): number => withoutMarkup(html).length
