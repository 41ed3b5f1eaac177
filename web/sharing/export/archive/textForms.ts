/** Memos as Markdown, and as plain text. Both keep every line and list, and name each attachment. */
import { computeListMarkers } from '@common/memos/listMarkers'
import { WEB_ADDRESS } from '@common/memos/webAddresses'
import { harmlessMarkup } from '@web/content/text/harmlessMarkup'
import { parseOutOfSight } from '@web/content/text/sanitize'
import { addressOf, type Attachment } from '../attachments'
import type { DocumentForm, ExportSummary } from '../exportDocument'

const BLOCKS = 'p, div, ul, ol, li, h1, h2, h3, h4, h5, h6, blockquote, pre, section, table, tbody, thead, tr'

interface Flavour {
  /** The text of a run of nodes without blocks among them. */
  paragraph(nodes: readonly Node[]): string
  /** Between two blocks. */
  gap: string
}

const isBlock = (node: Node): node is Element =>
  node instanceof Element && (node.matches(BLOCKS) || node.querySelector(BLOCKS) !== null)

function blocksOf(parent: Element, flavour: Flavour): string {
  let text = ''
  let isFirst = true
  let run: Node[] = []
  const add = (block: string, gap = flavour.gap) => {
    text += isFirst ? block : gap + block
    isFirst = false
  }
  const endRun = () => {
    const paragraph = flavour.paragraph(run)
    if (paragraph.trim()) add(paragraph)
    run = []
  }
  for (const node of parent.childNodes) {
    if (!isBlock(node)) {
      run.push(node)
      continue
    }
    endRun()
    if (!node.matches('ul, ol')) add(blocksOf(node, flavour))
    // A list inside an item follows its line at once, unless Markdown would take it for more of that line.
    else add(listOf(node, flavour), parent.matches('li') && !node.matches('[start]') ? '\n' : flavour.gap)
  }
  endRun()
  return text
}

function listOf(list: Element, flavour: Flavour): string {
  const items = [...list.children]
  const numbers = computeListMarkers({
    start: list.getAttribute('start'),
    reversed: list.hasAttribute('reversed'),
    itemValues: items.map((item) => item.getAttribute('value')),
  })
  return items
    .map((item, place) => {
      const marker = list.matches('ol') ? `${numbers[place]} ` : '- '
      const text = item.matches('ul, ol') ? listOf(item, flavour) : blocksOf(item, flavour)
      return marker + text.replace(/\n(?=.)/g, `\n${' '.repeat(marker.length)}`)
    })
    .join('\n')
}

/** Where a link leads or a picture lies, if its words don't say so. */
function hiddenAddress(element: Element): string | null {
  const address = element.getAttribute(element.matches('img') ? 'src' : 'href')
  return address && address !== element.textContent ? address : null
}

function plainText(node: Node): string {
  if (!(node instanceof Element)) return node.nodeValue ?? ''
  if (node.matches('br')) return '\n'
  const text = [...node.childNodes].map(plainText).join('')
  const address = hiddenAddress(node)
  return address ? `${text} (${address})` : node.matches('td, th') ? `${text}\t` : text
}

const PLAIN: Flavour = { paragraph: (nodes) => nodes.map(plainText).join(''), gap: '\n' }

/** "_" inside a word means nothing to Markdown. "#" does only before a blank, so tags stay as they are. */
const SIGN = /[\\`*[\]~<]|(?<![\p{L}\p{N}])_|_(?![\p{L}\p{N}])|&(?=#?\w+;)/u
const ADDRESS_OR_SIGN = new RegExp(`${WEB_ADDRESS}|${SIGN.source}`, 'gu')

const escapeSigns = (text: string, mayHoldMarkup = true): string =>
  text.replace(ADDRESS_OR_SIGN, (match) => {
    if (match.length > 1) return `<${match}>`
    return match === '<' && !mayHoldMarkup ? match : `\\${match}`
  })

/** What would begin a heading, a list, a quote, a rule or a piece of code. */
const escapeLineStarts = (text: string) =>
  text
    .replace(/^[ \t]+/gm, (blanks) => '\u00A0'.repeat(blanks.length))
    .replace(
      /^(?=#{1,6}(?:\s|$)|[-+](?:\s|$)|[|: ]*[-=][-=|: ]*$|>|<(?!(?:u|mark|strong|em)>|https?:))/gim,
      '\\',
    )
    .replace(/^(\d+)(?=[.)](?:\s|$))/gm, '$1\\')

const EMPHASIS: Record<string, [signs: string, element: string]> = {
  strong: ['**', 'strong'],
  b: ['**', 'strong'],
  em: ['*', 'em'],
  i: ['*', 'em'],
  u: ['', 'u'],
  mark: ['', 'mark'],
}

function markdownText(node: Node, mayHoldMarkup: boolean): string {
  if (!(node instanceof Element)) return escapeSigns(node.nodeValue ?? '', mayHoldMarkup)
  if (node.matches('br')) return '  \n'
  const text = [...node.childNodes].map((child) => markdownText(child, mayHoldMarkup)).join('')
  const address = hiddenAddress(node)
  if (address) {
    // A link can't hold another one.
    const label = text.replace(/<(https?:[^<>]+)>/gi, '$1')
    return `${node.matches('img') ? '!' : ''}[${label}](<${address.replace(/[<>\n]/g, encodeURI)}>)`
  }
  if (node.matches('td, th')) return `${text} `
  const [signs, element] = EMPHASIS[node.localName] ?? []
  if (!element || !text.trim()) return text
  // Beside a blank or a punctuation mark the signs may count as text.
  const takesSigns = signs && /^[\p{L}\p{N}]/u.test(text) && /[\p{L}\p{N}]$/u.test(text)
  return takesSigns ? signs + text + signs : `<${element}>${text}</${element}>`
}

const MARKDOWN: Flavour = {
  paragraph(nodes) {
    // "a<b" can stand as it is where nothing could close it.
    const mayHoldMarkup = nodes.some((node) => node instanceof Element || node.nodeValue?.includes('>'))
    return escapeLineStarts(nodes.map((node) => markdownText(node, mayHoldMarkup)).join(''))
  },
  gap: '\n\n',
}

const textOf = (content: string, flavour: Flavour) =>
  blocksOf(parseOutOfSight(harmlessMarkup(content)), flavour)

const summaryLine = ({ date, total }: ExportSummary) => `于 ${date} 导出 ${total} 条 MEMO`

function markdownLink(attachment: Attachment): string {
  const { kind, file, path } = attachment
  const link = `${kind === 'image' ? '!' : ''}[${escapeSigns(file.name || path)}](${addressOf(attachment)})`
  const said = file.content ? escapeLineStarts(escapeSigns(String(file.content))) : ''
  return said ? `${link}\n\n${said.replace(/^/gm, '> ')}` : link
}

export const markdownForm: DocumentForm = {
  extension: 'md',
  block: ({ created_at, content, attachments }) =>
    `\n${[`## ${created_at}`, textOf(content, MARKDOWN), ...attachments.map(markdownLink)].join('\n\n')}\n`,
  frame: (summary) => [`# @${escapeSigns(summary.userName)}\n\n${summaryLine(summary)}\n`, ''],
}

export const textForm: DocumentForm = {
  extension: 'txt',
  block({ created_at, content, attachments }) {
    const files = attachments.flatMap(({ path, file }) => [
      `[${path}]`,
      ...(file.content ? [file.content] : []),
    ])
    return `\n${'-'.repeat(40)}\n${[created_at, '', textOf(content, PLAIN), ...files].join('\n')}\n`
  },
  frame: (summary) => [`@${summary.userName}\n${summaryLine(summary)}\n`, ''],
}
