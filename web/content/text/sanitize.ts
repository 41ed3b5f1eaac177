/**
 * Every piece of memo markup passes one of these two before it is put into a page as markup. Memos also come
 * from pasted pages, imports and other programs, so none is trusted.
 */
import createDOMPurify, { type Config, type DOMPurify, type WindowLike } from 'dompurify'
import { actsByItself, FORBIDDEN_ELEMENTS } from '@web/services/page/foreignMarkup'
import { isDeepTree } from './endlessText'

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

/** Characters times tags. With fewer of them a text costs little, whatever it repeats. */
const MOST_REPEATED = 200_000
/** Formats, and templates, in which nobody could count. */
const FORMAT = /(<\/?)(a|b|big|code|em|font|i|nobr|s|small|strike|strong|template|tt|u)(?=[\s/>])/gi
/** Nobody else can write it. */
const OWN = `plain${String(Math.random()).slice(2)}-`
const OWN_NAME = new RegExp(`${OWN}(\\w+)`, 'g')

/**
 * The parser begins bold text and the like anew in each block until it ends. A short note could fill the page with millions
 * of elements that way. Under names that mean nothing to it, formats end with their block, as all other elements do.
 */
export function boundFormats(markup: string): string {
  if (markup.length * markup.split('<').length <= MOST_REPEATED) return markup
  // The parser takes away the line feed that code begins with.
  const root = parse(markup.replace(/<pre\b[^<>]*>(?=\n)/gi, '$&\n').replace(FORMAT, `$1${OWN}$2`))
  // What stands too deep it reads in another way the next time, and would begin formats anew after all.
  return root.innerHTML.replace(OWN_NAME, isDeepTree(root) ? 'span' : '$1')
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
