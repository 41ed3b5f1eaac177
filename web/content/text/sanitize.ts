/**
 * Every piece of memo markup passes one of these two before it is put into a page as markup. Memos also come
 * from pasted pages, imports and other programs, so none is trusted.
 */
import createDOMPurify, { type Config, type DOMPurify, type WindowLike } from 'dompurify'
import { actsByItself, FORBIDDEN_ELEMENTS } from '@web/services/page/foreignMarkup'

/** Attributes that lead somewhere, and the schemes that run or hide something there. */
const ADDRESS_ATTRIBUTES = new Set(['href', 'src', 'xlink:href', 'action', 'formaction'])
const UNSAFE_SCHEME = /^(?:javascript|data|vbscript|blob):/i
/** "java\nscript:" runs too. */
const SKIPPED_IN_SCHEMES = /[\u0000-\u001F\u007F\s]/g

export const isUnsafeAddress = (address: string): boolean =>
  UNSAFE_SCHEME.test(address.replace(SKIPPED_IN_SCHEMES, ''))

/** With these a memo could pass for a part of the client, and ask for a password. Only a check box may show. */
const CONTROLS = 'form button select option optgroup datalist textarea dialog fieldset meter progress'.split(
  ' ',
)
const isField = (node: Node) => node.nodeName === 'INPUT' && (node as HTMLInputElement).type !== 'checkbox'

/** What we make of a memo's text: tags, links, search hits, references to its pictures, lists. */
const OWN_CLASSES =
  /^(?:tag|tag-warp|mark|mark-warp|highlight|(?:blank|inner)_memo_link|kovra-img-ref|is-after-space)$/
const OWN_DATA = ['data-seq', 'data-tag', 'data-list-layout', 'data-list-marker']

/** Everything that a memo can hold, the drawn memo link included. */
const MEMO_MARKUP: Config = {
  ADD_ATTR: ['slug', ...OWN_DATA],
  ALLOW_DATA_ATTR: false,
  ALLOW_UNKNOWN_PROTOCOLS: true,
  FORBID_ATTR: ['download'],
  // Memos have their pictures and recordings as attachments. A "big" in another makes a letter as high as a house.
  FORBID_TAGS: [
    ...['script', 'iframe', 'object', 'embed', 'foreignObject', 'img', 'big'],
    ...FORBIDDEN_ELEMENTS,
    ...CONTROLS,
  ],
}

/** A short text with a few marks. With a class of ours it could dress up as a part of the client. */
const TEXT_WITH_MARKS: Config = {
  ALLOWED_TAGS: ['a', 'b', 'br', 'div', 'em', 'i', 'li', 'ol', 'p', 'span', 'strong', 'u', 'ul'],
  ALLOWED_ATTR: ['href', 'rel', 'style', 'target'],
  ALLOW_DATA_ATTR: false,
  ALLOW_UNKNOWN_PROTOCOLS: true,
}

/** Marks a text, and moves nothing over the window. */
const MARKING_STYLE =
  /^(?:\s*(?:(?:background-)?color|font-(?:weight|style)|text-(?:align|decoration))\s*:[^;]*(?:;|$))*\s*$/i

function createSanitizer(config: Config, { styles = /^/, prepare = (markup: string) => markup } = {}) {
  let purifier: DOMPurify | undefined
  let madeFor: WindowLike | undefined

  function purifierFor(window: WindowLike): DOMPurify {
    if (purifier && madeFor === window) return purifier
    purifier = createDOMPurify(window)
    madeFor = window
    if (!purifier.isSupported) return purifier
    // Handed over with every call, it would be read anew for every memo.
    purifier.setConfig(config)
    purifier.addHook('afterSanitizeAttributes', (node) => void (isField(node) && node.remove()))
    purifier.addHook('uponSanitizeAttribute', (element, attribute) => {
      const { attrName, attrValue } = attribute
      if (ADDRESS_ATTRIBUTES.has(attrName) && isUnsafeAddress(attrValue)) attribute.keepAttr = false
      if (attrName === 'style' && !styles.test(attrValue)) attribute.keepAttr = false
      if (actsByItself(element, attribute)) attribute.keepAttr = false
      if (attrName !== 'class') return
      const own = attrValue.split(/\s+/).filter((name) => OWN_CLASSES.test(name))
      attribute.attrValue = own.join(' ')
      if (!own.length) attribute.keepAttr = false
    })
    return purifier
  }

  /** What is no text comes back as it is. Where nothing can be sanitised, nothing is handed on. */
  return function sanitize<Markup>(
    markup: Markup,
    page: WindowLike | undefined = typeof window === 'undefined' ? undefined : window,
  ): Markup | string {
    if (typeof markup !== 'string' || !markup) return markup
    try {
      const ready = page?.document && purifierFor(page)
      return ready?.isSupported ? ready.sanitize(prepare(markup)) : ''
    } catch {
      return ''
    }
  }
}

export const sanitizeMemoHtml = createSanitizer(MEMO_MARKUP, { prepare: boundFormats })
export const sanitizeHtmlStrict = createSanitizer(TEXT_WITH_MARKS, { styles: MARKING_STYLE })

/** A field named "nodeName" would take the place of that member of its form, and trip up whoever walks the markup. */
export function disarmForms(root: ParentNode): void {
  for (const field of root.querySelectorAll('form [name], form [id], [form]'))
    for (const name of ['name', 'id', 'form']) Element.prototype.removeAttribute.call(field, name)
}

let workshop: Document | undefined

function parse(markup: string): HTMLElement {
  workshop ??= document.implementation.createHTMLDocument('')
  const root = workshop.createElement('div')
  root.innerHTML = markup
  return root
}

const FORMAT = '(a|b|big|code|em|font|i|nobr|s|small|strike|strong|tt|u)'
const FORMAT_BEGIN = new RegExp(`<${FORMAT}(?=[\\s/>])`, 'gi')
const FORMAT_END = new RegExp(`</${FORMAT}\\s*>`, 'gi')
/** Nothing but text stands between its begin and its end. */
const WHOLE_FORMAT =
  /<(a|b|code|em|font|i|o:p|s|small|span|strike|strong|u)(?:\s+[\w:-]+=(?:"[^"<>]*"|'[^'<>]*'|\w+))*>[^<]*<\/\1>|<br\s*\/?>/gi
/** Formats in formats in formats. Deeper ones are looked at more closely. */
const ROUNDS = 4
/** Tells our remarks in a text from those that somebody wrote there. */
const OWN = `-${Math.random()}`
/** So many characters the parser may add by beginning formats anew. */
const MOST_REPEATED = 200_000

/**
 * The parser begins bold text and the like anew in each block until it ends. A short note could fill the page with millions
 * of elements that way. There, formats that don't end in their place are dropped. All others cost what they show, and stay.
 */
export function boundFormats(markup: string): string {
  if (markup.length * markup.split('<').length <= MOST_REPEATED) return markup
  let rest = markup
  for (let round = 0; round < ROUNDS; round++) rest = rest.replace(WHOLE_FORMAT, '.')
  if (rest.search(FORMAT_BEGIN) < 0) return markup

  let place = 0
  // Only the parser knows what is a tag and what a value or a remark. What it doesn't begin anew marks the place of each.
  const marked = markup
    .replace(FORMAT_END, (_, name: string) => `<?${name.toLowerCase()}${OWN}>`)
    .replace(
      FORMAT_BEGIN,
      (_, name: string) => `<?${place}${OWN}><meta name=${name.toLowerCase()} place=${place++} `,
    )
  const loose = looseFormats(parse(marked))
  place = 0
  return loose ? markup.replace(FORMAT_BEGIN, (tag) => (loose.has(`${place++}`) ? '<span' : tag)) : markup
}

interface Format {
  name: string
  place: string
  written: string
  parent: Node
}

/** The formats that don't end in their place, or null where the parser may repeat them. */
function looseFormats(root: Element): Set<string> | null {
  const loose = new Set<string>()
  let repeated = 0
  const repeat = (formats: Format[]) => {
    for (const { written } of formats) repeated += written.length
  }

  function read(parent: Node, open: Format[]): Format[] {
    for (const node of parent.childNodes) {
      if (node instanceof HTMLMetaElement) {
        const { name } = node
        const place = node.getAttribute('place') ?? ''
        node.removeAttribute('place')
        const written = node.outerHTML
        // Of equal ones the parser keeps three, and of links the last.
        const equal = open.filter((format) =>
          name === 'a' ? format.name === name : format.written === written,
        )
        if (equal.length >= (name === 'a' ? 1 : 3)) open = open.filter((format) => format !== equal[0])
        open.push({ name, place, written, parent })
      } else if (node instanceof Comment) {
        // Between its cells a table holds no text: the parser moves it out, and begins the formats anew for each.
        if (node.data.endsWith(OWN) && /^(?:TABLE|T(?:HEAD|BODY|FOOT|R))$/.test(parent.nodeName))
          loose.add(node.data.slice(1, -OWN.length))
        // It ends the last of its name, wherever that began.
        const ended = open.findLast(({ name }) => node.data === `?${name}${OWN}`)
        if (ended?.parent !== parent) continue
        const inside = open.splice(open.indexOf(ended)).slice(1)
        for (const { place } of inside) loose.add(place)
        repeat(inside)
        open.push(...inside)
      } else if (node instanceof Element) {
        repeat(open.filter(({ place }) => loose.has(place)))
        // What begins in a cell ends there.
        if (node.matches('td, th, caption')) read(node, [])
        else open = read(node, open)
      }
    }
    for (const format of open) if (format.parent === parent) loose.add(format.place)
    return repeated > MOST_REPEATED ? open.filter(({ place }) => !loose.has(place)) : open
  }

  read(root, [])
  return repeated > MOST_REPEATED ? loose : null
}

/**
 * Markup as an element of a document that nobody sees: there it runs nothing and loads nothing. What comes out
 * as markup again must pass `sanitizeMemoHtml`, also when it did before.
 */
export function parseOutOfSight(markup: string): HTMLElement {
  const root = parse(markup)
  disarmForms(root)
  return root
}
