/**
 * Every piece of memo markup passes one of these two before it is put into a page as markup. Memos also come
 * from pasted pages, imports and other programs, so none is trusted.
 */
import createDOMPurify, { type Config, type DOMPurify, type WindowLike } from 'dompurify'

/** Attributes that lead somewhere, and the schemes that run or hide something there. */
const ADDRESS_ATTRIBUTES = new Set(['href', 'src', 'xlink:href', 'action', 'formaction'])
const UNSAFE_SCHEME = /^(?:javascript|data|vbscript|blob):/i
/** "java\nscript:" runs too. */
const SKIPPED_IN_SCHEMES = /[\u0000-\u001F\u007F\s]/g

export const isUnsafeAddress = (address: string): boolean =>
  UNSAFE_SCHEME.test(address.replace(SKIPPED_IN_SCHEMES, ''))

/** Everything that a memo can hold, the drawn memo link included. */
const MEMO_MARKUP: Config = {
  ADD_ATTR: ['slug'],
  ALLOW_UNKNOWN_PROTOCOLS: true,
  // A style element would dress the whole page.
  FORBID_TAGS: ['script', 'iframe', 'object', 'embed', 'form', 'math', 'foreignObject', 'style'],
}

/** A short text with a few marks. */
const TEXT_WITH_MARKS: Config = {
  ALLOWED_TAGS: ['a', 'b', 'br', 'div', 'em', 'i', 'li', 'ol', 'p', 'span', 'strong', 'u', 'ul'],
  ALLOWED_ATTR: ['class', 'href', 'rel', 'style', 'target'],
  ALLOW_DATA_ATTR: false,
  ALLOW_UNKNOWN_PROTOCOLS: true,
}

function createSanitizer(config: Config) {
  let purifier: DOMPurify | undefined
  let madeFor: WindowLike | undefined

  function purifierFor(window: WindowLike): DOMPurify {
    if (purifier && madeFor === window) return purifier
    purifier = createDOMPurify(window)
    madeFor = window
    purifier.addHook('uponSanitizeAttribute', (_, attribute) => {
      if (ADDRESS_ATTRIBUTES.has(attribute.attrName) && isUnsafeAddress(attribute.attrValue))
        attribute.keepAttr = false
    })
    return purifier
  }

  /** Null where nothing can be sanitised: markup that has not passed is never handed on. */
  function run<Result>(window: WindowLike | undefined, clean: (purifier: DOMPurify) => Result) {
    try {
      const purifier = window?.document && purifierFor(window)
      return purifier?.isSupported ? clean(purifier) : null
    } catch {
      return null
    }
  }

  const pageWindow = () => (typeof window === 'undefined' ? undefined : window)

  return {
    toMarkup<Markup>(markup: Markup, window: WindowLike | undefined = pageWindow()): Markup | string {
      if (typeof markup !== 'string' || !markup) return markup
      const result = run(window, (purifier) => purifier.sanitize(markup, config))
      return typeof result === 'string' ? result : ''
    },
    toElement(markup: string): HTMLElement | null {
      return run(
        pageWindow(),
        (purifier) => purifier.sanitize(markup, { ...config, RETURN_DOM: true }) as HTMLElement,
      )
    },
  }
}

const memoSanitizer = createSanitizer(MEMO_MARKUP)

export const sanitizeMemoHtml = memoSanitizer.toMarkup
export const sanitizeHtmlStrict = createSanitizer(TEXT_WITH_MARKS).toMarkup

/**
 * The sanitised markup as an element outside the page, for changes on its nodes; empty where sanitising
 * fails. Written as markup again, it must pass `sanitizeMemoHtml` once more.
 */
export const parseMemoHtml = (markup: string): HTMLElement =>
  memoSanitizer.toElement(markup) ?? document.implementation.createHTMLDocument('').body
