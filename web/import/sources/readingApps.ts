/** Notes that were copied out of two reading apps. They are plain text: the user's own ideas, and marked passages. */
import { currentDay } from '@common/dates'
import { paragraphsOf } from '@common/import/cellMarkup'
import type { ParsedRow } from '../engine/localImport'

export type PasteMode = 'idea' | 'highlight'

const QUOTE = '原文：'
const UNKNOWN_BOOK = '未知书籍'

const tidy = (text: string) => text.replace(/\r\n?/g, '\n').trim()

/** What stands before the first mark, and what after it. */
function splitAt(text: string, mark: string): [string, string] {
  const place = text.indexOf(mark)
  return place < 0 ? [text.trim(), ''] : [text.slice(0, place).trim(), text.slice(place + mark.length).trim()]
}

function bookTag(app: string, text: string, opening: string, closing: string): string {
  const rest = splitAt(text, opening)[1]
  return `#${app}/${(rest.includes(closing) && splitAt(rest, closing)[0]) || UNKNOWN_BOOK}`
}

const contentOf = (idea: string, quote: string, tag: string) =>
  paragraphsOf([idea, quote && QUOTE + quote, tag].filter(Boolean).join('\n'))

/** The title of the next chapter follows the last passage of the one before: a short line by itself, and no sentence. */
const withoutHeading = (passage: string) => passage.replace(/\n\n[^\n]{0,39}[^\n。！？…”」.!?"]$/, '').trim()

const CHAPTER =
  /\n\n(?:第\s*[\d一二三四五六七八九十百零〇两兩]+\s*[章节節回卷部篇讲講课課]|chapter \w|(?:序[言章]?|[前引]言|引子|楔子|尾[声聲]|[后後]记|[后後]記|附[录錄]|结语|結語)$)[^\n]*$/i

/** The same behind a thought, but only what is surely a title: a short last line may be its writer's own. */
const thoughtOf = (text: string) => (CHAPTER.test(text) ? withoutHeading(text) : text)

export function parseWeReadText(pasted: string, mode: PasteMode = 'idea'): ParsedRow[] {
  const [text] = splitAt(tidy(pasted), '-- 来自微信读书')
  const tag = bookTag('微信读书', text, '《', '》')
  const blocks = text.split(/^[ \t]*◆/m).slice(1)
  return blocks.flatMap((block, place): ParsedRow[] => {
    const passageOf = (passage: string) => (place < blocks.length - 1 ? withoutHeading(passage) : passage)
    const head = /^\s*(\d{4})\/(\d\d?)\/(\d\d?)\s*发表想法\s*(?:想法 \d+\s*)?/.exec(block)
    if (mode !== (head ? 'idea' : 'highlight')) return []
    if (!head) {
      const passage = passageOf(block.trim())
      return passage
        ? [{ content: contentOf('', passage, tag), created_at: `${currentDay(Date.now())} 00:00:00` }]
        : []
    }
    const [idea, quote] = splitAt(block.slice(head[0].length), QUOTE)
    const thought = quote ? idea : thoughtOf(idea)
    const content = contentOf(thought, passageOf(quote).replaceAll('\n', ''), tag)
    return idea ? [{ content, created_at: `${head.slice(1).join('-')} 00:00:00` }] : []
  })
}

const RULE = '----------'
const SHORTEST_QUOTED_LINE = 3

/** They carry no dates. */
export function parseDeDaoText(pasted: string, mode: PasteMode = 'idea'): ParsedRow[] {
  const text = tidy(pasted).replace(/——来自得到App$/, '')
  const tag = bookTag('得到', text, '<<', '>>')
  const row = (idea: string, quote: string) => ({ content: contentOf(idea, quote, tag), created_at: '' })

  if (mode === 'highlight') {
    const parts = text
      .split(/\n[ \t]*\n/)
      .map((part) => part.trim())
      .filter(Boolean)
    // A passage right below a rule belongs to the idea above it.
    return parts
      .filter(
        (part, place) => part.startsWith(QUOTE) && !part.includes(RULE) && !parts[place - 1]?.endsWith(RULE),
      )
      .flatMap((part) => splitAt(part, QUOTE)[1] || [])
      .map((passage) => row('', passage))
  }
  return text
    .split(/^\* /m)
    .slice(1)
    .flatMap((part) => {
      const [above, below] = splitAt(part, RULE)
      const [idea] = splitAt(above, `\n\n${QUOTE}`)
      const [quote = ''] = splitAt(below, QUOTE)[1].split(/\n[ \t]*原文：/)
      const lines = withoutHeading(quote.trim())
        .split('\n')
        .map((line) => line.trim())
      const thought = below ? idea : thoughtOf(idea)
      return idea
        ? [row(thought, lines.filter(({ length }) => length >= SHORTEST_QUOTED_LINE).join('\n'))]
        : []
    })
}
