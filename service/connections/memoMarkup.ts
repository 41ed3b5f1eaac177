/** What other programs send, as the markup of a memo. Whatever looks like HTML in it stays text. */
import type MarkdownIt from 'markdown-it'

let markdown: Promise<InstanceType<typeof MarkdownIt>> | undefined

/** It knows only what a memo can hold: bold words and lists. All other signs stay as they were written. */
async function loadMarkdown() {
  const { default: MarkdownIt } = await import('markdown-it')
  const parser = new MarkdownIt('zero').enable(['emphasis', 'list', 'newline', 'escape'])
  const { rules } = parser.renderer
  rules.em_open = rules.em_close = (tokens, index) => tokens[index]!.markup
  rules.softbreak = rules.hardbreak = () => '<br>'
  return parser
}

export async function memoMarkup(text: string, isMarkdown: boolean): Promise<string> {
  const parser = await (markdown ??= loadMarkdown())
  const html = isMarkdown
    ? parser.render(text).replaceAll('\n', '')
    : text
        .split(/\r?\n/)
        .map((line) => `<p>${parser.utils.escapeHtml(line)}</p>`)
        .join('')
  return html.replaceAll('&quot;', '"')
}
