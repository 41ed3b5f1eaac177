/** Renames a tag in a memo's HTML, or takes it out with what that leaves empty. */
import { ADDRESS } from '@common/memos/webAddresses'
import { escapeExprSpecialWord } from '@web/services/text'

const FORMATTING = /<(\/?)(strong|u|mark)(?:\s[^>]*)?>/gi
/**
 * An element or an address, in which "#" makes no tag, or a tag as it stands in the HTML: its name may be formatted in
 * part.
 */
const TAG_OR_NOT = new RegExp(
  `<\\/?[A-Za-z][^<>]*>|${ADDRESS}|` +
    `(?<!&)#(?:<\\/?(?:strong|u|mark|STRONG|U|MARK)(?:\\s[^>]*)?>|(?!${ADDRESS})[^<\\s#])+`,
  'g',
)

/**
 * Recognises "#" and the tag at the start of a text without formatting. What follows must end the tag or,
 * with `allowHierarchyContinuation`, lead on to a sub-tag.
 */
function buildTagContentPattern(tag: string, allowHierarchyContinuation: boolean): RegExp {
  const name = escapeExprSpecialWord(tag)
    .replaceAll('&amp;', '&(?:amp;)?')
    .replaceAll('&lt;', '(?:<|&lt;)')
    .replaceAll('&gt;', '(?:>|&gt;)')
    .replaceAll('"', '(?:"|&quot;)')
    .replaceAll("'", "(?:'|&#39;)")
  return new RegExp(`^#${name}(?=$|[\\s<#${allowHierarchyContinuation ? '/' : ''}])`)
}

/** The formatting that begins or ends outside a part of the HTML, which must stay for its other half. */
function unpairedFormatting(part: string): string {
  const open: RegExpMatchArray[] = []
  for (const element of part.matchAll(FORMATTING)) {
    const last = open.at(-1)
    if (element[1] && last && !last[1] && last[2] === element[2]) open.pop()
    else open.push(element)
  }
  return open.map(([element]) => element).join('')
}

/** Writes each tag anew, formatting included: "#a" or "#a<strong>b</strong>". Addresses stay as they are. */
export const rewriteTags = (html: string, rewrite: (tag: string) => string): string =>
  html.replace(TAG_OR_NOT, (token) => (token.startsWith('#') ? rewrite(token) : token))

interface Rewriting {
  /** Also rewrites sub-tags: with "a" goes "a/b". */
  allowHierarchyContinuation?: boolean
}

/**
 * Gives a tag another name, or removes it when there is none. Both are written as they stand in the HTML:
 * "a&amp;b".
 */
export function replaceTagNameInContent(
  html: string,
  tag: string,
  newTag: string | null | undefined,
  { allowHierarchyContinuation = true }: Rewriting = {},
): string {
  if (!html || !tag) return html
  const pattern = buildTagContentPattern(tag, allowHierarchyContinuation)
  const rewrite = (text: string) =>
    rewriteTags(text, (token) => {
      const plain = token.replace(FORMATTING, '')
      const named = pattern.exec(plain)
      if (!named) return token
      const subTag = plain.slice(named[0].length)
      if (newTag) return `#${newTag}${subTag}${unpairedFormatting(token)}`
      return subTag ? token : unpairedFormatting(token)
    })
  const content = html.replace(/&nbsp;|\u00A0/g, ' ')
  return newTag ? rewrite(content) : removeWithRemains(content, rewrite)
}

/** The content with the tags in a line of their own at its end. */
export function withTags(content: string, tags: readonly string[]): string {
  const line = `<p>${tags.map((tag) => `#${tag} `).join('')}</p>`
  const isEmpty = content.replace(/<\/?p>|<br\s*\/?>/g, '').trim() === ''
  return isEmpty ? line : content + line
}

/** What is left of a text without its tags, and without the blanks and empty lines that they leave behind. */
export function textBesideTags(html: string): string {
  const text = rewriteTags(html, unpairedFormatting)
    .replace(/<br[^<>]*>|&nbsp;/g, ' ')
    .replace(/\s+/g, ' ')
    .replace(/ ?([<>]) ?/g, '$1')
  return withoutEmptyElements(text, EMPTY_BLOCK_OR_ELEMENT).trim()
}

type Rewrite = (text: string) => string

const PARAGRAPH = /(<p(?:\s[^>]*)?>)((?:(?!<\/p>)[\s\S])*)<\/p>/g
const EMPTY_ELEMENT = /<(span|strong|u|mark)(?:\s[^>]*)?>[\s\u200B]*<\/\1>/gi
const EMPTY_BLOCK_OR_ELEMENT = /<(p|span|strong|u|mark)(?:\s[^<>]*)?>[\s\u200B]*<\/\1>/gi
const BLANKS = /<br[^>]*>|&(?:zwnj|nbsp|#160|#x0*a0);|[\s\u200B\uFEFF]/gi

function withoutEmptyElements(text: string, empty = EMPTY_ELEMENT): string {
  const rest = text.replace(empty, '')
  return rest === text ? text : withoutEmptyElements(rest, empty)
}

const isBlank = (text: string): boolean => !withoutEmptyElements(text).replace(BLANKS, '')

function removeWithRemains(html: string, remove: Rewrite): string {
  const removeFrom = (text: string) => {
    const rest = remove(text)
    return rest === text ? text : withoutEmptyElements(rest)
  }
  const withoutLastLine = removeLastLine(html, remove)
  const paragraphs = withoutLastLine.replace(PARAGRAPH, (paragraph: string, start: string, inner: string) => {
    const rest = removeFrom(inner)
    return rest !== inner && isBlank(rest) ? '' : `${start}${rest}</p>`
  })
  return removeFrom(paragraphs)
}

/** Tags often stand alone on the last line. It goes whole, with the empty lines before it. */
function removeLastLine(html: string, remove: Rewrite): string {
  const content = html.replace(/(?<![\s\u200B\uFEFF])[\s\u200B\uFEFF]+$/, '')
  const isParagraph = content.endsWith('</p>')
  const body = isParagraph ? content.slice(0, -'</p>'.length) : content
  const before = isParagraph ? /^[\s\S]*(?=<p(?:\s[^>]*)?>)/.exec(body)?.[0] : undefined
  const start = /^[\s\S]*(?:<br[^>]*>|<\/p>|<p(?:\s[^>]*)?>)/i.exec(body)?.[0] ?? ''
  const line = body.slice(start.length)
  const rest = remove(line)
  if (rest === line || !isBlank(rest)) return html
  const isWholeParagraph = isParagraph && !/<br[^>]*>$/i.test(start)
  return trimEnd(isWholeParagraph ? (before ?? '') : isParagraph ? `${start}</p>` : start)
}

/** Removes line breaks and blank paragraphs at the end. */
function trimEnd(html: string): string {
  const trimmed = html
    .replace(/<br[^>]*>$/i, '')
    .replace(/<p(?:\s[^>]*)?>((?:(?!<\/?p[\s>])[\s\S])*)<\/p>$/, (paragraph: string, inner: string) =>
      isBlank(inner) ? '' : paragraph.replace(/<br[^>]*>(?=<\/p>$)/i, ''),
    )
  return trimmed === html ? html : trimEnd(trimmed)
}
