import DOMPurify from 'dompurify'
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
}

/**
 * Makes a renderer for texts that the service, the agent or other people wrote. What it answers can be shown
 * as it is: scripts and everything else that acts by itself are gone.
 */
export function useMarkdown({ removeBold = false, customRules, ...options }: MarkdownOptions = {}) {
  const markdown = new MarkdownIt({ html: true, linkify: true, breaks: true, typographer: true, ...options })
  Object.assign(markdown.renderer.rules, customRules)
  return {
    renderMarkdown(text: string | null | undefined): string {
      const html = DOMPurify.sanitize(markdown.render(text ?? ''))
      return removeBold ? html.replaceAll('**', '') : html
    },
  }
}
