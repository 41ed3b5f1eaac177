/**
 * Brings together what two sides made of one text, when one of them did only what a command does: it gave tags other
 * names, took some out, added some, or linked a memo. The other side's text gets the same. Null when there is more
 * between them.
 */
import { generateTags } from '@common/memos/tagRule'
import { memoUrls } from '@common/pages/memoAddress'
import { replaceTagNameInContent, rewriteTags, textBesideTags, withTags } from '../tags/tagContent'

export function uniteTexts(base: string | undefined, ours: string, theirs: string): string | null {
  if (base === undefined) return null
  return (
    withNewNames(ours, base, theirs) ??
    withNewNames(theirs, base, ours) ??
    withTagsAndLinks(ours, base, theirs) ??
    withTagsAndLinks(theirs, base, ours)
  )
}

/** Whether more was done between two versions of a text than a command does. */
export const hasNewWords = (before: string, after: string): boolean =>
  (withNewNames(before, before, after) ?? withTagsAndLinks(before, before, after)) === null

/** The text with the names that tags got between two versions of it. */
function withNewNames(text: string, before: string, after: string): string | null {
  const [old, now] = [takeApart(before), takeApart(after)]
  if (old.text !== now.text) return null
  const names = new Map(old.tags.map((tag, index) => [tag, now.tags[index]!]))
  // One tag became two: nothing says which of them it is elsewhere.
  if (old.tags.some((tag, index) => names.get(tag) !== now.tags[index])) return null
  const { tags } = takeApart(text)
  // Without a blank, whole sentences count as part of a tag. They are no new name of it, which the text could do without.
  if ([...names].some(([tag, name]) => isWrittenOn(tag, name) && !tags.includes(tag))) return null
  return rewriteTags(text, (tag) => names.get(tag) ?? tag)
}

/** Whether somebody wrote in the tag: all of it is still there, in its order. Or they have changed a sentence in it. */
function isWrittenOn(tag: string, name: string): boolean {
  const isMoved = name.endsWith(`/${tag.slice(1)}`)
  if (name === tag || isMoved) return false
  const letters = [...tag]
  let kept = 0
  for (const letter of name) if (letter === letters[kept]) kept++
  return kept === letters.length || SENTENCE_MARK.test(name)
}

const SENTENCE_MARK = /[，。！？；：、…]/

function takeApart(html: string): { text: string; tags: string[] } {
  const tags: string[] = []
  const text = rewriteTags(html, (tag) => {
    tags.push(tag)
    return '#'
  })
  // Renaming a tag everywhere also writes plain spaces for those that don't break.
  return { text: text.replace(/&nbsp;|\u00A0/g, ' '), tags }
}

/** The text with the tags and links that came and went between two versions of it. */
function withTagsAndLinks(text: string, before: string, after: string): string | null {
  const links = (after.match(MEMO_LINK_LINE) ?? []).filter((line) => !before.includes(line))
  const rest = links.reduce((html, line) => html.replace(line, ''), after)
  if (textBesideTags(before) !== textBesideTags(rest)) return null
  const tagged = withTagsOf(text, before, after)
  return tagged + links.filter((line) => !tagged.includes(line)).join('')
}

/** The text without the tags that went, and with those that came between two versions, whatever else they hold. */
export function withTagsOf(text: string, before: string, after: string): string {
  const [old, now] = [namesIn(before), namesIn(after)]
  const kept = namesIn(text)
    .filter((name) => old.includes(name) && !now.includes(name))
    .reduce((html, name) => replaceTagNameInContent(html, name, null, ALONE), text)
  const carried = namesIn(kept)
  const added = now.filter((name) => !old.includes(name) && !carried.includes(name))
  return added.length ? withTags(kept, added) : kept
}

/** As `addMemoReference` writes it. */
const MEMO_LINK_LINE = new RegExp(`<p>${memoUrls().source}</p>`, 'g')
const ALONE = { allowHierarchyContinuation: false }

const namesIn = (html: string): string[] => [...new Set(generateTags(html).map((tag) => tag.slice(1)))]
