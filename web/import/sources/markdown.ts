/** A memo knows few kinds of markup. The rest of a Markdown text is written out as text. */
import { useMarkdown } from '@web/services/page/markdown'

const FENCE = '```'

/** A paragraph for each line: bare line feeds would show as spaces. The code stays escaped, so it stays text. */
const fenced = (code: string) =>
  [FENCE, ...code.replace(/\n$/, '').split('\n'), FENCE].map((line) => `<p>${line}</p>`).join('')

const processHtmlForKovra = (html: string): string =>
  html
    .replace(/<pre><code[^>]*>([^]*?)<\/code><\/pre>/g, (_, code: string) => fenced(code))
    .replace(/<h([1-6])>(.*?)<\/h\1>/g, '<strong>$2</strong><br/>')
    .replace(/<\/?(?:em|del)>/g, '')
    .replace(/<a href="([^"]*)"[^>]*>.*?<\/a>/g, '$1')
    .replace(/<code>(.*?)<\/code>/g, '`$1`')
    .replace(/<hr\s*\/?>/g, '<p>- - -</p>')
    .replace(/\n\s*\n/g, '\n')
    .trim()

/** Bare addresses stay as they are written: a card makes links of them. */
export const createMarkdownImport = (): ((text: string) => string) =>
  useMarkdown({ html: false, linkify: false, typographer: false, rewrite: processHtmlForKovra })
    .renderMarkdown
