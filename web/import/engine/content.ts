/** Makes the text of a memo out of what was imported. */
import { withoutNul } from '@common/controlCharacters'
import type { CsvRow } from '@common/import/csv'
import { escapeHtmlLite } from '@web/services/text'

export const IMPORT_CONTENT_MAX_LENGTH = 8000

const HTML_ELEMENT =
  /<\/?(?:p|div|br|span|[uo]l|li|h[1-6r]|strong|em|a|img|table|t[rd]|blockquote|pre|code)[\s>/]/i

export const looksLikeHtml = (text: string | null | undefined): boolean => HTML_ELEMENT.test(text ?? '')

export const isTooLong = (content = ''): boolean => content.trim().length > IMPORT_CONTENT_MAX_LENGTH

/** Trimmed, and cut to the limit: never through an emoji, nor through a tag or an entity of markup. */
export function shorten(content: string, { isMarkup = false } = {}): string {
  const text = withoutNul(content).trim()
  if (!isTooLong(text)) return text
  const cut = text.slice(0, IMPORT_CONTENT_MAX_LENGTH).replace(/[\uD800-\uDBFF]$/, '')
  return isMarkup ? cut.replace(/<[^<>]*$|&#?\w*$/, '') : cut
}

export const tagMarkup = (path: string): string => `<span class="tag">#${escapeHtmlLite(path)}</span>`

/** An apostrophe stays as it is: written "&#39;", it would be read as the tag "39;". */
const paragraphsOf = (text: string): string =>
  text
    .split(/\r?\n/)
    .map((line) => `<p>${escapeHtmlLite(line)}</p>`)
    .join('')

export function formatImportContent(content: string | undefined, { appendImportTag = false } = {}): string {
  const text = shorten(content ?? '')
  if (!text) return ''
  const markup = looksLikeHtml(text) ? shorten(content!, { isMarkup: true }) : paragraphsOf(text)
  return appendImportTag ? `${markup.trim()}<br/>${tagMarkup('导入')}` : markup
}

export const formatImportRows = (rows: readonly CsvRow[], appendImportTag = false): CsvRow[] =>
  rows.map((row) => ({ ...row, content: formatImportContent(row.content, { appendImportTag }) }))
