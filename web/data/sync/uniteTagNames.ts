import { rewriteTags } from '../tags/tagContent'

/**
 * Brings together what two sides made of one text, when one of them gave its tags other names and changed
 * nothing else: the other side's text, with the new names. Null when there is more between them.
 */
export function uniteTagNames(base: string | undefined, ours: string, theirs: string): string | null {
  if (base === undefined) return null
  return withNewNames(ours, base, theirs) ?? withNewNames(theirs, base, ours)
}

/** The text with the names that tags got between two versions of it. */
function withNewNames(text: string, before: string, after: string): string | null {
  const [old, now] = [takeApart(before), takeApart(after)]
  if (old.text !== now.text) return null
  const names = new Map(old.tags.map((tag, index) => [tag, now.tags[index]!]))
  // One tag became two: nothing says which of them it is elsewhere.
  if (old.tags.some((tag, index) => names.get(tag) !== now.tags[index])) return null
  return rewriteTags(text, (tag) => names.get(tag) ?? tag)
}

function takeApart(html: string): { text: string; tags: string[] } {
  const tags: string[] = []
  const text = rewriteTags(html, (tag) => {
    tags.push(tag)
    return '#'
  })
  // Renaming a tag everywhere also writes plain spaces for those that don't break.
  return { text: text.replace(/&nbsp;|\u00A0/g, ' '), tags }
}
