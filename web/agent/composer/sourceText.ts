/**
 * The composer edits one plain text, in which a memo stands as its whole address. These are the rules of that
 * text, with no field in sight. Always true: a memo's address is followed by white space or by the end, and the
 * address with its space is one piece for the caret and for deleting.
 */
import { BEFORE_SIGN, PAUSES } from '@web/services/text'
import { tokenizeMessageText } from '../text/messageTokens'

export interface Edit {
  text: string
  caret: number
}

export interface Span {
  start: number
  end: number
}

/** An "@" with the word that is being typed behind it. */
export interface Mention extends Span {
  query: string
  source: 'input' | 'toolbar'
}

function memoLinksIn(text: string): Span[] {
  let end = 0
  return tokenizeMessageText(text).flatMap((token) => {
    end += token.value.length
    return token.type === 'link' && token.kind === 'memo' ? { start: end - token.value.length, end } : []
  })
}

export const snapCaretPastMemo = ({ text, caret }: Edit): number =>
  text[caret] === ' ' && memoLinksIn(text).some(({ end }) => end === caret) ? caret + 1 : caret

export function normalizeMemoLinkBoundaries({ text, caret }: Edit): Edit {
  for (const { end } of memoLinksIn(text).reverse()) {
    if (!/\S/.test(text[end] ?? '')) continue
    text = `${text.slice(0, end)} ${text.slice(end)}`
    if (caret >= end) caret++
  }
  return { text, caret }
}

/** The memo, with its space, that a key would step over or delete. */
export const memoBeside = ({ text, caret }: Edit, side: 'before' | 'after'): Span | undefined =>
  memoLinksIn(text)
    .map(({ start, end }) => ({ start, end: text[end] === ' ' ? end + 1 : end }))
    .find(({ start, end }) =>
      side === 'after' ? start <= caret && caret < end : start < caret && caret <= end,
    )

const WORD_BORDER = new RegExp(BEFORE_SIGN)
const QUERY_END = new RegExp(`[\\s${PAUSES}]`)

export function getMemoReferenceAt({ text, caret }: Edit): Omit<Mention, 'source'> | null {
  const start = caret > 0 ? text.lastIndexOf('@', caret - 1) : -1
  const query = text.slice(start + 1, caret)
  const beginsWord = start === 0 || (start > 0 && WORD_BORDER.test(text[start - 1]!))
  return beginsWord && !QUERY_END.test(query) ? { start, end: caret, query } : null
}

export const replaceSpan = (text: string, { start, end }: Span, piece: string): Edit => ({
  text: text.slice(0, start) + piece + text.slice(end),
  caret: start + piece.length,
})

export const spaceBefore = (text: string, place: number): string =>
  /\S/.test(text[place - 1] ?? '') ? ' ' : ''

/** Puts words in with a space on either side where there is none. `caretBack` leaves the caret inside them. */
export function insertApart(text: string, span: Span, words: string, caretBack = 0): Edit {
  const after = /\s/.test(text[span.end] ?? '') ? '' : ' '
  const edit = replaceSpan(text, span, spaceBefore(text, span.start) + words + after)
  return caretBack > 0
    ? { ...edit, caret: edit.caret - after.length - Math.min(caretBack, words.length) }
    : edit
}

/** What a skill puts into the composer. The user fills in what stood in 《》. */
export function getSkillInsertion(phrase: string): { text: string; caretBack: number } {
  const text = phrase.trim().replace(/^([^《]*)《[^》]*》/, '$1《》')
  const place = text.indexOf('《》')
  return { text, caretBack: place < 0 ? 0 : text.length - place - 1 }
}

/** Adds the links that a draft does not hold yet. */
export function withMemoLinks(draft: string, links: readonly string[]): string {
  const held = new Set(tokenizeMessageText(draft).map(({ value }) => value))
  const missing = [...new Set(links)].filter((link) => !held.has(link))
  return missing.length ? `${[draft.trimEnd(), ...missing].filter(Boolean).join(' ')} ` : draft
}
