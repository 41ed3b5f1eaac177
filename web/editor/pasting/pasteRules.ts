/** How text from outside comes into a memo. Whatever it is, all its characters arrive. */
import { escapeHtml } from '@web/services/text'
import { MOST_CHARACTERS } from '../engine/markup'
import { countListLines, listsFromText } from './listText'

export interface Clipboard {
  text: string
  html: string
}

export type Paste =
  /** The engine's own way suits. */
  | { as: 'engine' }
  | { as: 'text'; text: string }
  | { as: 'html'; html: string }
  /** The memo would be too long. */
  | { as: 'nothing' }

export const isFromOffice = (html: string): boolean => html.includes('microsoft-com:office')

const ADDRESS = /https?:\/\//
const LONE_ADDRESS = /^https?:\/\/\S+$/
/** Memos as other programs get them from the service: markup from the first sign to the last. */
const MEMO_MARKUP = /^\s*<(p|ul|ol)\b[^]*<\/(p|ul|ol)>\s*$/

export const holdsAddress = ({ text, html }: Clipboard): boolean => ADDRESS.test(text) && !isFromOffice(html)

/** Decides how a clipboard without files is pasted into a memo that has that many characters already. */
export function choosePaste(clipboard: Clipboard, length: number): Paste {
  const { text, html } = clipboard
  // The next word must not become a part of the address.
  if (LONE_ADDRESS.test(text)) return { as: 'text', text: `${text} ` }
  if (holdsAddress(clipboard)) return { as: 'engine' }
  if (length + text.length > MOST_CHARACTERS) return { as: 'nothing' }
  // Office writes its lists and fonts in ways of its own; its plain text is what people mean.
  if (text && isFromOffice(html)) return { as: 'html', html: escapeHtml(text).replace(/\r?\n/g, '<br>') }
  const listItems = html.match(/<li\b/gi)?.length ?? 0
  if (countListLines(text) > listItems) return { as: 'html', html: listsFromText(text) }
  return MEMO_MARKUP.test(text) ? { as: 'html', html: text } : { as: 'engine' }
}
