/** The Markdown of the agent's answers: the common kind, with highlights, underlines, tasks and two kinds of links. */
import type { MarkdownIt, StateCore, StateInline, Token } from 'markdown-it'
import { memoHtmlToPlainText } from '@web/content'
import { markItems } from '@web/content/text/lists'
import { parseOutOfSight } from '@web/content/text/sanitize'
import { useMarkdown } from '@web/services/page/markdown'
import { translate } from '@web/shell/i18n'
import { memoSlugOf } from './messageTokens'

const OWN_CLASSES =
  /^(agent-markdown__[\w-]+|is-(memo|external|bare-url|checked|globe-icon|badge-icon)|(inner|blank)_memo_link)$/
const WEB_ADDRESS = /^https?:\/\//i
const LINE_OF_DASHES = /^[ \t]*(?:—[ \t]*){3,}$/gm
const SAFE_TAG = /^<(\/?)(mark|u)>/i
const TASK_MARK = /^\[([ xX])\]\s+/
const HEADING_NUMBER = /^(\d+[.．、])(\s*)/

const drawing = (classes: string, shapes: string) =>
  `<svg class="${classes}" viewBox="0 0 16 16" fill="none" stroke="currentColor" stroke-width="1.25" ` +
  `stroke-linecap="round" stroke-linejoin="round" aria-hidden="true">${shapes}</svg>`
const GLOBE = drawing(
  'agent-markdown__link-icon is-globe-icon',
  '<circle cx="8" cy="8" r="6"/><ellipse cx="8" cy="8" rx="2.5" ry="6"/><path d="M2 8h12"/>',
)
const BADGE = drawing('agent-markdown__link-icon is-badge-icon', '<path d="M5.5 10.5l5-5M6.5 5.5h4v4"/>')
const CHECK = drawing('agent-markdown__task-check', '<path d="M4 8.5l2.75 2.75L12 5"/>')

const normalizeMarkdown = (text: string): string => text.replace(LINE_OF_DASHES, '---')

/** Where the "==" stands that closes a highlight whose text begins at `start`; -1 when there is none. */
function highlightEnd(source: string, start: number): number {
  for (let end = source.indexOf('==', start); end >= 0; end = source.indexOf('==', end + 2)) {
    let backslashes = 0
    while (source[end - 1 - backslashes] === '\\') backslashes++
    if (end > start && /\S/.test(source[end - 1]!) && source[end + 2] !== '=' && backslashes % 2 === 0)
      return end
  }
  return -1
}

function highlight(state: StateInline, isSilent: boolean): boolean {
  const start = state.pos + 2
  if (!state.src.startsWith('==', state.pos) || /[=\s]/.test(state.src[start] ?? ' ')) return false
  const end = highlightEnd(state.src.slice(0, state.posMax), start)
  if (end < 0) return false
  if (!isSilent) {
    state.push('mark_open', 'mark', 1)
    state.push('text', '', 0).content = state.src.slice(start, end)
    state.push('mark_close', 'mark', -1)
  }
  state.pos = end + 2
  return true
}

function safeInlineTag(state: StateInline, isSilent: boolean): boolean {
  if (state.src[state.pos] !== '<') return false
  const rest = state.src.slice(state.pos, state.posMax).toLowerCase()
  const [tag, slash, name] = SAFE_TAG.exec(rest) ?? []
  if (!tag || (!slash && !rest.includes(`</${name}>`))) return false
  if (!isSilent) state.push('html_inline', '', 0).content = tag
  state.pos += tag.length
  return true
}

/** Cuts a mark off the beginning of an inline text, and puts markup in its place. */
function replaceBeginning(
  state: StateCore,
  inline: Token,
  mark: RegExp,
  markupFor: (found: string[]) => string,
): void {
  const first = inline.children?.[0]
  const found = first?.type === 'text' && mark.exec(first.content)
  if (!found) return
  first.content = first.content.slice(found[0].length)
  inline.children!.unshift(
    Object.assign(new state.Token('html_inline', '', 0), { content: markupFor(found) }),
  )
}

function taskItems(state: StateCore): void {
  let item: Token | null = null
  for (const token of state.tokens) {
    if (token.type.startsWith('list_item_')) item = token.nesting === 1 ? token : null
    const holder = item
    if (!holder || token.type !== 'inline') continue
    replaceBeginning(state, token, TASK_MARK, ([, mark]) => {
      const isChecked = mark !== ' '
      const label = state.md.utils.escapeHtml(token.content.replace(TASK_MARK, ''))
      holder.attrSet('class', 'agent-markdown__task-item')
      holder.attrSet('data-checked', String(isChecked))
      return (
        `<span class="agent-markdown__task-checkbox${isChecked ? ' is-checked' : ''}" role="checkbox" ` +
        `aria-label="${label}" aria-checked="${isChecked}" aria-disabled="true">${isChecked ? CHECK : ''}</span>`
      )
    })
  }
}

function numberedHeadings(state: StateCore): void {
  state.tokens.forEach((heading, place) => {
    if (heading.type !== 'heading_open' || heading.tag !== 'h2') return
    replaceBeginning(state, state.tokens[place + 1]!, HEADING_NUMBER, ([, number, space]) => {
      heading.attrJoin('class', 'agent-markdown__numbered-heading')
      return `<span class="agent-markdown__heading-number">${number}</span>${space || ' '}`
    })
  })
}

const slugOfLink = (link: Token | undefined) => memoSlugOf(String(link?.attrGet('href') ?? ''))

function describeLink(link: Token, label: string): void {
  const slug = slugOfLink(link)
  link.attrSet(
    'class',
    `agent-markdown__link ${slug ? 'is-memo inner_memo_link' : 'is-external blank_memo_link'}`,
  )
  link.attrSet('data-agent-link-kind', slug ? 'memo' : 'external')
  if (slug) link.attrSet('data-memo-slug', slug)
  if (slug && WEB_ADDRESS.test(label.trim())) {
    link.attrJoin('class', 'is-bare-url')
    link.attrSet('aria-label', translate('agentChatPage.markdownOpenMemo'))
  }
  if (!slug && WEB_ADDRESS.test(String(link.attrGet('href')))) {
    link.attrSet('target', '_blank')
    link.attrSet('rel', 'noopener noreferrer')
  }
}

function extend({ inline, core, renderer: { rules } }: MarkdownIt): void {
  inline.ruler.before('emphasis', 'mark', highlight)
  inline.ruler.before('html_inline', 'agent_safe_inline_tag', safeInlineTag)
  core.ruler.after('inline', 'agent_task_list', taskItems)
  core.ruler.after('inline', 'agent_numbered_heading', numberedHeadings)

  rules.table_open = () => '<div class="agent-markdown__table-wrap"><table>'
  rules.table_close = () => '</table></div>'
  rules.link_open = (tokens, place, options, _, renderer) => {
    const link = tokens[place]!
    describeLink(link, tokens[place + 1]?.content ?? '')
    const icon = slugOfLink(link) ? '' : GLOBE
    return `${renderer.renderToken(tokens, place, options)}${icon}<span class="agent-markdown__link-label">`
  }
  rules.link_close = (tokens, place) => {
    const link = tokens.findLast(({ type }, before) => before < place && type === 'link_open')
    return `</span>${slugOfLink(link) ? BADGE : ''}</a>`
  }
}

let renderer: ReturnType<typeof useMarkdown> | undefined

export function renderAgentMarkdown(text: string): string {
  renderer ??= useMarkdown({ html: false, extend, classes: OWN_CLASSES })
  return renderer.renderMarkdown(normalizeMarkdown(text))
}

/** The words of an answer as they are read, for copying and quoting. */
export function plainAnswerText(text: string): string {
  const root = parseOutOfSight(renderAgentMarkdown(text))
  for (const box of root.querySelectorAll('[role=checkbox]'))
    box.replaceWith(box.getAttribute('aria-checked') === 'true' ? '☑ ' : '☐ ')
  for (const icon of root.querySelectorAll('svg')) icon.remove()
  for (const row of root.querySelectorAll('tr')) {
    const line = document.createElement('p')
    line.textContent = [...row.cells].map(({ textContent }) => textContent.trim()).join(' | ')
    row.replaceWith(line)
  }
  markItems(root)
  return memoHtmlToPlainText(root.innerHTML)
}
