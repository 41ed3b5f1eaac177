/** Makes the text of a memo out of what was imported. */
import { withoutNul } from '@common/controlCharacters'
import type { CsvRow } from '@common/import/csv'
import { MOST_CHARACTERS } from '@common/memos/markup'
import { escapeHtmlLite } from '@web/services/text'

const HTML_ELEMENT =
  /<\/?(?:p|div|br|span|[uo]l|li|h[1-6r]|strong|em|a|img|table|t[rd]|blockquote|pre|code)[\s>/]/i

const HTML_BLOCK = /<(?:p|div|[uo]l|li|h[1-6r]|table|t[rd]|blockquote|pre)[\s>/]/i

/** Where line feeds part the lines, a lone "<br>" is a word of the text. */
const looksLikeHtml = (text = ''): boolean =>
  HTML_ELEMENT.test(text) && (!text.trim().includes('\n') || HTML_BLOCK.test(text))

export const LONGEST_MARKUP = 200_000
const MOST_ELEMENTS = 4000

/** Notes don't come near these bounds. Markup that is nested without end would keep the page's parser busy for minutes. */
export function boundMarkup(markup: string): string {
  const start = markup.slice(0, LONGEST_MARKUP)
  let elements = 0
  for (const { index } of start.matchAll(/<[a-z]/gi))
    if (++elements > MOST_ELEMENTS) return start.slice(0, index)
  return start.length < markup.length ? start.replace(/<[^<>]*$/, '') : start
}

const TAG_ENTITY_OR_SIGN = /(<[^<>]*>)|(&#?\w{1,32};)|[^]/gu

/** Only what shows is counted: a tag is no character, an entity is one. */
function shortenMarkup(markup: string): string {
  let shown = 0
  let end = 0
  for (const { 0: piece, 1: tag, 2: entity, index } of markup.matchAll(TAG_ENTITY_OR_SIGN)) {
    if (!tag) shown += entity ? 1 : piece.length
    if (shown > MOST_CHARACTERS) return markup.slice(0, end)
    // What has just begun would be left behind empty.
    if (!tag || tag.includes('/')) end = index + piece.length
  }
  return markup
}

export const tidy = (content: string): string => withoutNul(content).trim()

const LONGEST_OWN_MARKUP = 1_000_000
const DEEPEST_OWN_MARKUP = 100
const WITHOUT_END = ['br', 'hr', 'img', 'input']

/** Markup whose elements end in order, and don't stand deep in one another, is parsed at once however long it is. */
function isOrderly(markup: string): boolean {
  const open: string[] = []
  for (const [, end, written] of markup.matchAll(/<(\/?)([a-z][a-z\d]*)/gi)) {
    const name = written!.toLowerCase()
    if (end && open.length && open.pop() !== name) return false
    if (!end && !WITHOUT_END.includes(name) && open.push(name) > DEEPEST_OWN_MARKUP) return false
  }
  return true
}

/** The client's own export comes back whole, however long a memo is. */
export function boundOwnMarkup(markup: string): string {
  const text = tidy(markup)
  return text.length <= LONGEST_OWN_MARKUP && isOrderly(text) ? text : boundMarkup(text)
}

/** Trimmed, and cut to what the editor takes: never through an emoji, nor through a tag or an entity of markup. */
export function shorten(content: string, { isMarkup = false } = {}): string {
  const text = isMarkup ? boundOwnMarkup(content) : tidy(content)
  if (text.length <= MOST_CHARACTERS) return text
  if (isMarkup) return shortenMarkup(text)
  return text.slice(0, MOST_CHARACTERS).replace(/[\uD800-\uDBFF]$/, '')
}

/** Whether some of it would be cut off. */
export const isTooLong = (content = '', isMarkup = looksLikeHtml(content)): boolean =>
  content.length > MOST_ELEMENTS && shorten(content, { isMarkup }) !== tidy(content)

export const tagMarkup = (path: string): string => `<span class="tag">#${escapeHtmlLite(path)}</span>`

/** An apostrophe stays as it is: written "&#39;", it would be read as the tag "39;". */
const paragraphsOf = (text: string): string =>
  text
    .split(/\r?\n/)
    .map((line) => `<p>${escapeHtmlLite(line)}</p>`)
    .join('')

export function formatImportContent(content = '', { appendImportTag = false } = {}): string {
  const isMarkup = looksLikeHtml(content)
  const text = shorten(content, { isMarkup })
  if (!text) return ''
  const markup = isMarkup ? text : paragraphsOf(text)
  return appendImportTag ? `${markup.trim()}<br/>${tagMarkup('导入')}` : markup
}

export const formatImportRows = (rows: readonly CsvRow[], appendImportTag = false): CsvRow[] =>
  rows.map((row) => ({ ...row, content: formatImportContent(row.content, { appendImportTag }) }))
