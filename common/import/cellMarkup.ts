/** What a cell of a table holds: markup, or a text. Page and service must take it for the same. */
import { escapeText } from '../memos/markup'

const HTML_ELEMENT =
  /<\/?(?:p|div|br|span|[uo]l|li|h[1-6r]|strong|em|a|img|table|t[rd]|blockquote|pre|code)[\s>/]/i
const BLOCK = /^(?:p|div|[uo]l|li|h[1-6r]|table|t[rd]|blockquote|pre)$/
export const WITHOUT_END = ['br', 'hr', 'img', 'input']

/** Notes aren't made of these, and what stands in them wouldn't show. */
const CODE_ELEMENT =
  /^(?:script|style|template|textarea|button|select|option|form|iframe|noscript|object|svg|math)$/

const TAG_OR_TEXT = /<(\/?)([a-z][a-z\d]*)(?:[\s/][^<>]*)?>|<|[^<]+/gi
/** Whoever writes out markup for programs doesn't indent it. */
const CODE = /```|^[ \t]+<[/a-z]/im
const LONE_BREAK = /\s<br\s*\/?>\s/i

/** As `paragraphsOf` writes a text, with a tag behind it perhaps. Whatever they say, they are markup. */
const PARAGRAPHS = /^(?:<p>[^<]*<\/p>)+(?:$|<br\/><span class="tag">)/

/**
 * Whether the text is markup, and not one about markup. Programs that export notes as markup put the whole note into
 * blocks, or at most its first line before them, or part its lines with breaks; they close what they open, and write a
 * "<" of the text as "&lt;". Where one of these is missing it may be somebody's code, and as text all of it is kept.
 */
export function looksLikeHtml(text = ''): boolean {
  if (PARAGRAPHS.test(text)) return true
  if (!HTML_ELEMENT.test(text) || CODE.test(text)) return false
  const open: string[] = []
  const seen = { blocks: false, breaks: false, textBefore: false }
  for (const [piece, isEnd, written] of text.trim().matchAll(TAG_OR_TEXT)) {
    if (piece === '<') return false
    const name = written?.toLowerCase()
    if (!name) {
      if (open.length || !piece.trim()) continue
      if (seen.blocks) return false
      seen.textBefore = true
    } else if (isEnd) {
      if (open.pop() !== name) return false
    } else {
      if (CODE_ELEMENT.test(name)) return false
      if (BLOCK.test(name)) {
        // Editors in browsers write "first line<div>second line</div>".
        if (seen.textBefore && !open.length && name !== 'div') return false
        seen.blocks = true
      }
      seen.breaks ||= name === 'br'
      if (!WITHOUT_END.includes(name)) open.push(name)
    }
  }
  if (open.length) return false
  return seen.blocks || (seen.breaks && !text.trim().includes('\n') && !LONE_BREAK.test(text))
}

/** An apostrophe stays as it is: written "&#39;", it would be read as the tag "39;". */
export const paragraphsOf = (text: string): string =>
  text
    .split(/\r?\n/)
    .map((line) => `<p>${escapeText(line).replaceAll('"', '&quot;')}</p>`)
    .join('')
