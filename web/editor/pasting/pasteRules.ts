/** How text from outside comes into a memo. Whatever it is, all its characters arrive. */
import { escapeHtml } from '@web/services/text'
import { MOST_CHARACTERS } from '../engine/markup'
import { listsFromText } from './listText'

export interface Clipboard {
  text: string
  html: string
}

export type Paste =
  /** The engine's own way suits. */
  | { as: 'engine' }
  /** Line by line, whatever the HTML says. */
  | { as: 'text'; text: string }
  | { as: 'html'; html: string }
  /** The memo would be too long. */
  | { as: 'nothing' }

const isFromOffice = (html: string): boolean => html.includes('microsoft-com:office')

const ADDRESS = /https?:\/\//
const LONE_ADDRESS = /^https?:\/\/\S+$/
/** Code as browsers and editors copy it. In its HTML the indentation depends on styles. */
const CODE =
  /^(?:\s|<meta[^>]*>|<\/?(?:html|head|body)[^>]*>|<!--\w+-->)*<(?:pre\b|[^>]*white-space:\s*pre\s*[;"'])/i
/** Memos as other programs get them from the service: markup from the first sign to the last. */
const MEMO_MARKUP = /^\s*<(p|ul|ol)\b[^]*<\/(p|ul|ol)>\s*$/

const countItems = (html: string) => html.match(/<li\b/gi)?.length ?? 0

export const holdsAddress = ({ text, html }: Clipboard): boolean => ADDRESS.test(text) && !isFromOffice(html)

interface Place {
  /** How many characters the memo has already. */
  length: number
  /** The line has other text. */
  isInLine: boolean
}

/** Decides how a clipboard without files is pasted. */
export function choosePaste(clipboard: Clipboard, { length, isInLine }: Place): Paste {
  const { text, html } = clipboard
  // The next word must not become a part of the address.
  if (LONE_ADDRESS.test(text)) return { as: 'text', text: `${text} ` }
  if (holdsAddress(clipboard)) return { as: 'engine' }
  if (length + text.length > MOST_CHARACTERS) return { as: 'nothing' }
  // Office writes its lists and fonts in ways of its own; its plain text is what people mean.
  if (text && isFromOffice(html)) {
    const lines = text.replace(/\r?\n$/, '').split(/\r?\n/)
    return { as: 'html', html: lines.map(escapeHtml).join('<br>') }
  }
  if (text && CODE.test(html)) return { as: 'text', text }
  // "- 5" in the middle of a line is a number.
  const mayBeList = !isInLine || /\n./.test(text)
  const lists = mayBeList ? listsFromText(text) : ''
  if (countItems(lists) > countItems(html)) return { as: 'html', html: lists }
  return MEMO_MARKUP.test(text) ? { as: 'html', html: text } : { as: 'engine' }
}
