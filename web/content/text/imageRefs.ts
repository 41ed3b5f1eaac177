/** Figure references in shown memos: "图2" leads to the second of the memo's pictures and videos. */
import { IMAGE_REF_CLASS } from '@common/memos/imageRefs'
import { element, replaceNode } from './nodes'

/** The number of a reference, 0 for one that has none. */
export function imageRefSeq(reference: HTMLElement): number {
  const seq = Number(reference.dataset.seq)
  return Number.isInteger(seq) && seq > 0 ? seq : 0
}

/** Draws the references that lead to one of the memo's files. All others become text. */
export function normalizeImageRefs(root: HTMLElement, mediaCount: number): void {
  for (const stored of root.querySelectorAll<HTMLElement>(`a.${IMAGE_REF_CLASS}`)) {
    const seq = imageRefSeq(stored)
    if (!seq || seq > mediaCount) {
      replaceNode(stored, stored.childNodes)
      continue
    }
    const before = stored.previousSibling
    const isAfterSpace = before?.nodeType === Node.TEXT_NODE && /[ \u00A0]$/.test(before.nodeValue ?? '')
    const attributes = {
      class: isAfterSpace ? `${IMAGE_REF_CLASS} is-after-space` : IMAGE_REF_CLASS,
      'data-seq': String(seq),
      role: 'button',
      tabindex: '0',
    }
    stored.replaceWith(element(root, 'a', attributes, ...stored.childNodes))
  }
}

/** The reference at or around a node; null when it lies outside the container. */
export function closestImageRef(
  node: EventTarget | null,
  container?: Element | null,
): HTMLAnchorElement | null {
  const start = node instanceof Element ? node : node instanceof Node ? node.parentElement : null
  const reference = start?.closest<HTMLAnchorElement>(`a.${IMAGE_REF_CLASS}`) ?? null
  return !container || container.contains(reference) ? reference : null
}
