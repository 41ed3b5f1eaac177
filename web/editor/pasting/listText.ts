/**
 * Lists in plain text, written with "-", "*", "+" or "1." as in Markdown. Only lists and bold words are read: a
 * whole Markdown renderer would take the underscores out of "__init__" and the stars out of "2*3*4".
 */
import { isItemNumber } from '@common/memos/listMarkers'
import { escapeHtml } from '@web/services/text'

const ITEM = /^(\s*)(?:[*+-]|(\d{1,9})\.)\s+(\S.*)$/
/** Words between double stars, unless letters stand right beside them. */
const BOLD = /(^|[^*a-z0-9])\*\*(\S|\S.*?\S)\*\*(?![*a-z0-9])/gi

const inline = (text: string) => escapeHtml(text).replace(BOLD, '$1<strong>$2</strong>')

interface OpenList {
  indent: number
  tag: 'ul' | 'ol'
}

/** Where a number is a date, those of all lines that begin as far in are text. */
export function listsFromText(text: string, indentsOfDates = new Set<number>()): string {
  const open: OpenList[] = []
  /** The last one of each indentation. */
  const numbers: Record<number, number> = {}
  let html = ''
  /** Empty lines are kept, but for those between the items of one list and at the end. */
  let emptyLines = ''
  const endEmptyLines = () => {
    html += emptyLines
    emptyLines = ''
  }
  const close = (isClosed: (list: OpenList) => boolean) => {
    while (open.length && isClosed(open.at(-1)!)) html += `</li></${open.pop()!.tag}>`
  }

  for (const line of text.split(/\r?\n/)) {
    const [, space = '', number, content = ''] = ITEM.exec(line) ?? []
    const indent = space.replaceAll('\t', '    ').length
    if (!content || (number && indentsOfDates.has(indent))) {
      if (!line.trim()) {
        emptyLines += '<p></p>'
        continue
      }
      // An indented line goes on with the item above it.
      if (!/^\s/.test(line)) close(() => true)
      endEmptyLines()
      html += `<p>${inline(line.trim())}</p>`
      continue
    }
    const tag = number ? 'ol' : 'ul'
    close((list) => list.indent > indent || (list.indent === indent && list.tag !== tag))
    const isFirst = open.at(-1)?.indent !== indent
    if (number) {
      if (!isItemNumber(number, isFirst, numbers[indent]))
        return listsFromText(text, indentsOfDates.add(indent))
      numbers[indent] = Number(number)
    }
    if (open.length) emptyLines = ''
    endEmptyLines()
    if (!isFirst) html += '</li>'
    else {
      open.push({ indent, tag })
      html += number && number !== '1' ? `<ol start="${number}">` : `<${tag}>`
    }
    html += `<li><p>${inline(content.trimEnd())}</p>`
  }
  close(() => true)
  return html
}
