/** Which tags a memo carries: client and service read them from its content. */
import { ADDRESS } from './webAddresses'

const ELEMENT = /<\/?[a-z][^<>]*>/gi
/** A tag may be bold in part. */
const FORMATTING = /^<\/?(?:strong|u|mark)[\s>]/i
const ADDRESSES = new RegExp(ADDRESS, 'g')
/** "#" and the run behind it. With U+FE0F U+20E3 behind it, "#" is the keycap emoji; "&#39;" is an apostrophe. */
const TAG_RUN = /(?<!&)#(?!\uFE0F\u20E3)[^\s<#]+/g

/** The same in a text without markup, as a pattern that also finds the addresses. */
export const ADDRESS_OR_TAG = `${ADDRESS}|#(?!\\uFE0F\\u20E3)[^\\s#]+`

/** How many levels of a tag count. No tree of tags is that deep, and whoever draws one of a hundred thousand never ends. */
const DEEPEST = 100

/** The tags as they were written, each with its "#". */
export function generateTags(content: string | null | undefined): string[] {
  // Most memos carry none: spare them the passes below.
  if (!content?.includes('#')) return []
  return (
    content
      .replace(/&nbsp;|\u00A0/g, ' ')
      .replace(ELEMENT, (element) => (FORMATTING.test(element) ? '' : '<'))
      // A fragment of an address is no tag.
      .replace(ADDRESSES, ' ')
      .match(TAG_RUN) ?? []
  )
}

/** The paths of all tags in a content, parents included: "a/b" also counts for "a". */
export function tagsIn(content: string | null | undefined): string[] {
  const paths = new Set<string>()
  for (const run of generateTags(content)) {
    const path = run.slice(1).split('/', DEEPEST).join('/').replace(/\/$/, '')
    if (!path) continue
    paths.add(path)
    if (path.startsWith('/')) continue
    for (let end = path.indexOf('/'); end > 0; end = path.indexOf('/', end + 1)) paths.add(path.slice(0, end))
  }
  return [...paths]
}

export function applyTags(memo: { content: string; tags: string[] }): void {
  memo.tags = tagsIn(memo.content)
}

/** The memo with the tags that it carries today, where an earlier version read others from it; else null. */
export function retagged<Memo extends { content: string; tags: string[] }>(memo: Memo): Memo | null {
  const tags = tagsIn(memo.content)
  return String(tags) === String(memo.tags) ? null : { ...memo, tags }
}

/** The same tags in a plain text, with their places. */
export function findTags(text: string): { index: number; tag: string }[] {
  if (!text.includes('#')) return []
  // In a content these signs are written "&lt;" and "&amp;", and end nothing.
  const masked = text.replace(ADDRESSES, (address) => ' '.repeat(address.length)).replace(/[<&]/g, '-')
  return [...masked.matchAll(TAG_RUN)].map(({ index, 0: run }) => ({
    index,
    tag: text.slice(index, index + run.length),
  }))
}
