import createDOMPurify from 'dompurify'
import MarkdownIt, { type RendererRule } from 'markdown-it'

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
  extend?: (markdown: InstanceType<typeof MarkdownIt>) => void
  /** Changes the markup before it is sanitised. Nothing may change it afterwards. */
  rewrite?: (html: string) => string
  /** The classes that stay. With any other, a text could dress up as a sheet and cover the window. */
  classes?: RegExp
}

const CONTROLS = ['form', 'input', 'button', 'select', 'textarea', 'option', 'label', 'fieldset', 'dialog']
const COLUMN_ALIGNMENT = /^text-align:\s*(left|center|right);?$/
const CODE_LANGUAGE = /^language-[\w-]+$/
/** What the sanitiser allows by itself, and the links into the client. */
const ADDRESS = /^(?:(?:https?|mailto|tel|kovra):|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i

function createSanitizer(classes?: RegExp) {
  const purifier = createDOMPurify(window)
  purifier.setConfig({
    ADD_ATTR: ['slug', 'target'],
    ALLOWED_URI_REGEXP: ADDRESS,
    FORBID_TAGS: [...CONTROLS, 'style', 'math', 'map', 'area', 'marquee'],
    FORBID_ATTR: ['id', 'name', 'popover', 'overflow', 'tabindex', 'download'],
  })
  purifier.addHook('uponSanitizeAttribute', (_, attribute) => {
    const { attrName, attrValue } = attribute
    if (attrName === 'style') attribute.keepAttr = COLUMN_ALIGNMENT.test(attrValue)
    if (attrName === 'target') attribute.keepAttr = attrValue === '_blank'
    if (attrName !== 'class') return
    const kept = attrValue.split(/\s+/).filter((name) => CODE_LANGUAGE.test(name) || classes?.test(name))
    attribute.attrValue = kept.join(' ')
    attribute.keepAttr = kept.length > 0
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
  extend?.(markdown)
  const sanitize = createSanitizer(classes)
  return {
    renderMarkdown(text: string | null | undefined): string {
      const html = markdown.render(text ?? '')
      return sanitize(rewrite(removeBold ? html.replaceAll('**', '') : html))
    },
  }
}
