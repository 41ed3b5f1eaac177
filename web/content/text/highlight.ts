/** Marks search words in parsed memo markup. */
import { escapeExprSpecialWord } from '@web/services/text'
import { element, MOST_DRAWN, replaceNode } from './nodes'

/** The words of a search in each form that it finds: "ü" may be one character, or two as in text from a PDF. */
export function wordsOf(search: string): string[] {
  const forms = [search, search.normalize(), search.normalize('NFD')]
  return [...new Set(forms.flatMap((form) => form.split(' ')))].filter(Boolean)
}

/**
 * Puts a label of class "highlight" around every hit, in one go over all words: overlapping and touching hits
 * become one. Words are looked for in the text alone, so none can break the markup. Links keep their text.
 */
export function highlightKeywords(root: HTMLElement, words: readonly string[]): void {
  const patterns = words.map((word) => new RegExp(escapeExprSpecialWord(word), 'gi'))
  const { ownerDocument } = root
  const walker = ownerDocument.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode()) {
    const text = walker.currentNode as Text
    if (!text.parentElement?.closest('a, label')) texts.push(text)
  }
  for (const text of texts) markHits(text, patterns)
}

function markHits(text: Text, patterns: readonly RegExp[]) {
  const hits = patterns
    .flatMap((pattern) => [...text.data.matchAll(pattern)])
    .map(({ index, 0: { length } }) => ({ start: index, end: index + length }))
    .sort((a, b) => a.start - b.start)
  const merged: typeof hits = []
  for (const hit of hits) {
    const last = merged.at(-1)
    if (last && hit.start <= last.end) last.end = Math.max(last.end, hit.end)
    else merged.push(hit)
  }
  if (!merged.length) return
  merged.splice(MOST_DRAWN)
  const { data } = text
  const parts = merged.flatMap(({ start, end }, index) => [
    data.slice(merged[index - 1]?.end ?? 0, start),
    element(text, 'label', { class: 'highlight' }, data.slice(start, end)),
  ])
  replaceNode(text, [...parts, data.slice(merged.at(-1)!.end)])
}
