/** Splits markup into texts and tags, as browsers do. */

export interface Tag {
  name: string
  /** As every parser reads it: "<p title="a">". An end has none. */
  written?: string
  /** As "<path/>". It counts in drawings alone. */
  isClosed?: boolean
}

// Each match begins where the last ended, and none looks further than it takes: the whole is read in one go.

/** Browsers take "<?xml>" and "</3>" for remarks too. */
const REMARK = /<!--(?:-?>|[^]*?(?:--!?>|$))|<(?:[!?]|\/(?![a-z]))[^>]*>?/iy
const TAG = /<(\/?)([a-z][^\s/>]*)/iy
/** A "<" that begins nothing is text. */
const TEXT = /<|[^<]+/y
const ATTRIBUTE = /[\s/]*([^\s/>][^\s/>=]*)(?:\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s>"'][^\s>]*)))?/y
const TAG_END = /[\s/]*>?/y

/** Nobody writes more, and the web view takes long for them. */
const MOST_ATTRIBUTES = 50
const LONGEST_ATTRIBUTE = 50_000

/** What stands in them is no text. */
const UNREAD = new Set('iframe noembed noframes noscript script style template title'.split(' '))

export function* piecesOf(markup: string): Generator<string | Tag> {
  let place = 0
  function next(pattern: RegExp) {
    pattern.lastIndex = place
    const found = pattern.exec(markup)
    if (found) place = pattern.lastIndex
    return found
  }

  function readAttributes() {
    let written = ''
    let count = 0
    for (let found = next(ATTRIBUTE); found; found = next(ATTRIBUTE)) {
      const [, name, quoted, single, bare] = found
      const value = quoted ?? single ?? bare ?? ''
      const isUsual = /^[a-z][\w:.-]*$/i.test(name!) && value.length <= LONGEST_ATTRIBUTE
      if (isUsual && ++count <= MOST_ATTRIBUTES) written += ` ${name}="${value.replaceAll('"', '&quot;')}"`
    }
    return written
  }

  while (place < markup.length) {
    if (next(REMARK)) continue
    const tag = next(TAG)
    if (!tag) {
      yield next(TEXT)![0].replace('<', '&lt;')
      continue
    }
    // A field named "nodeName" would take the place of that member of its form, and trip up whoever walks the markup.
    const name = tag[2]!.toLowerCase().replace(/^(?:form|fieldset|legend)$/, 'div')
    const written = `<${name}${readAttributes()}>`
    const isClosed = next(TAG_END)![0].endsWith('/>')
    // Browsers read "</br>" as "<br>".
    const isEnd = tag[1] === '/' && name !== 'br'
    yield isEnd ? { name } : { name, written, isClosed }
    const isUnread = !isEnd && !isClosed && UNREAD.has(name)
    // Without an end all that is left stands in it.
    if (isUnread && !next(new RegExp(`[^]*?(?=</${name}[\\s/>])`, 'iy'))) return
  }
}
