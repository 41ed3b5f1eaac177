import createDOMPurify from 'dompurify'
import MarkdownIt, { type MarkdownIt as Parser, type RendererRule, type StateCore } from 'markdown-it'
import { computed, type Ref } from 'vue'
import { withoutMarkup } from '@common/memos/markup'
import { mediaOrigins } from '@common/pages/configuration'
import { environment } from '../pageServices'
import { unescapeHtml } from '../text'
import { actsByItself, FORBIDDEN_ELEMENTS } from './foreignMarkup'

export interface MarkdownOptions {
  /** Lets HTML in the text through, as far as it is harmless. */
  html?: boolean
  linkify?: boolean
  breaks?: boolean
  typographer?: boolean
  /** Drops the "**" that a text broken off in the middle leaves over. */
  removeBold?: boolean
  /** Replaces how single elements are written, by the renderer's names for them. */
  customRules?: Record<string, RendererRule>
  /** Teaches the parser further syntax. */
  extend?: (markdown: Parser) => void
  /** Changes the markup before it is sanitised. Nothing may change it afterwards. */
  rewrite?: (html: string) => string
  /** The classes that stay. With any other, a text could dress up as a sheet and cover the window. */
  classes?: RegExp
}

const CONTROLS = ['form', 'input', 'button', 'select', 'textarea', 'option', 'label', 'fieldset', 'dialog']
const COLUMN_ALIGNMENT = /^text-align:\s*(left|center|right);?$/
const CODE_LANGUAGE = /^language-[\w-]+$/
/** What the renderers of reports and of the agent's answers write. No style knows them. */
const OWN_DATA = ['data-href', 'data-checked', 'data-agent-link-kind', 'data-memo-slug']
/** What the sanitiser allows by itself, and the links into the client. */
const ADDRESS = /^(?:(?:https?|mailto|tel|kovra):|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i

/** Chinese, Japanese and Korean, with their punctuation. */
const NO_BLANKS_BETWEEN_WORDS =
  /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}\u3000-\u303F\uFE30-\uFE4F\uFF00-\uFFEF]/u

/**
 * Stars count as the edge of bold text by the blanks and the punctuation beside them. Where words stand without blanks
 * between them these say nothing: "**结论：**水温" is bold up to the colon.
 */
function readBoldBesideChinese({ inline }: Parser): void {
  inline.State = class extends inline.State {
    override scanDelims(start: number, canSplitWord: boolean) {
      const found = super.scanDelims(start, canSplitWord)
      const end = start + found.length
      const beside = [this.src[start - 1], end < this.posMax ? this.src[end] : '']
      const isInText = beside.every((character) => character?.trim())
      return canSplitWord && isInText && NO_BLANKS_BETWEEN_WORDS.test(beside.join(''))
        ? { ...found, can_open: true, can_close: true }
        : found
    }
  }
}

/** Whether a picture comes from the service or is there already. To ask for any other would tell its writer something. */
function isOwnPicture(address: string): boolean {
  if (!URL.canParse(address, location.href)) return false
  const { protocol, origin } = new URL(address, location.href)
  return (
    ['data:', 'blob:'].includes(protocol) ||
    origin === new URL(location.href).origin ||
    mediaOrigins(environment.configuration).includes(origin)
  )
}

/** A picture from elsewhere becomes a link to it. In a link of its own, only its description is left. */
function linkForeignPictures({ tokens, Token }: StateCore): void {
  for (const token of tokens) {
    let depth = 0
    token.children &&= token.children.flatMap((child) => {
      if (child.type === 'link_open' || child.type === 'link_close') depth += child.nesting
      const address = String(child.attrGet('src') ?? '')
      if (child.type !== 'image' || isOwnPicture(address)) return child
      const text = Object.assign(new Token('text', '', 0), { content: child.content || address })
      if (depth) return text
      const link = new Token('link_open', 'a', 1)
      link.attrSet('href', address)
      return [link, text, new Token('link_close', 'a', -1)]
    })
  }
}

function createSanitizer(classes?: RegExp) {
  const purifier = createDOMPurify(window)
  purifier.setConfig({
    ADD_ATTR: ['slug', 'target', ...OWN_DATA],
    // Tooltips and scoped styles go by them.
    ALLOW_DATA_ATTR: false,
    ALLOWED_URI_REGEXP: ADDRESS,
    FORBID_TAGS: [...CONTROLS, ...FORBIDDEN_ELEMENTS],
    FORBID_ATTR: ['id', 'name', 'popover', 'overflow', 'tabindex', 'download'],
  })
  purifier.addHook('uponSanitizeAttribute', (element, attribute) => {
    const { attrName, attrValue } = attribute
    if (actsByItself(element, attribute)) attribute.keepAttr = false
    if (attrName === 'style') attribute.keepAttr = COLUMN_ALIGNMENT.test(attrValue)
    if (attrName === 'target') attribute.keepAttr = attrValue === '_blank'
    if (attrName !== 'class') return
    const kept = attrValue.split(/\s+/).filter((name) => CODE_LANGUAGE.test(name) || classes?.test(name))
    attribute.attrValue = kept.join(' ')
    attribute.keepAttr = kept.length > 0
  })
  // Written as HTML, a foreign picture comes as far as this.
  purifier.addHook('afterSanitizeAttributes', (element) => {
    if (element.localName !== 'img' || isOwnPicture(element.getAttribute('src') ?? '')) return
    const link = element.ownerDocument.createElement('a')
    link.href = element.getAttribute('src') ?? ''
    link.textContent = element.getAttribute('alt') || link.href
    element.replaceWith(link)
  })
  return (html: string) => purifier.sanitize(html)
}

/**
 * Makes a renderer for texts that the service, the agent or other people wrote. What it answers can be shown
 * as it is: it runs nothing, asks for nothing and brings no looks of its own.
 */
export function useMarkdown(wishes: MarkdownOptions = {}) {
  const { removeBold = false, customRules, extend, rewrite = (html) => html, classes, ...options } = wishes
  const markdown = new MarkdownIt({ html: true, linkify: true, breaks: true, typographer: true, ...options })
  Object.assign(markdown.renderer.rules, customRules)
  readBoldBesideChinese(markdown)
  markdown.core.ruler.after('inline', 'foreign_pictures', linkForeignPictures)
  extend?.(markdown)
  const sanitize = createSanitizer(classes)

  function renderMarkdown(text: string | null | undefined): string {
    const html = markdown.render(text ?? '')
    return sanitize(rewrite(removeBold ? html.replaceAll('**', '') : html))
  }
  /** The text without marks, for a list or a title. */
  const renderPlainText = (text: string | null | undefined) =>
    unescapeHtml(withoutMarkup(renderMarkdown(text))).trim()

  return {
    renderMarkdown,
    renderPlainText,
    createReactiveRenderer: (text: Ref<string | null | undefined>) =>
      computed(() => renderMarkdown(text.value)),
    extractSummary(text: string | null | undefined, maxLength = 100): string {
      const plain = renderPlainText(text)
      return plain.length > maxLength ? `${plain.slice(0, maxLength).trim()}...` : plain
    },
    md: markdown,
  }
}
