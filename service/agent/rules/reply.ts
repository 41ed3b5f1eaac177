import { getMemoUrl } from '@common/pages/memoAddress'
import { fillText, type Language, type Text, type TextValues } from '@common/texts/define'
import { asMarkdownText, quoteOf } from '../../words'
import type { Note } from './notebook'

/** What the agent does on the way to an answer: it says something, or calls a tool. */
export type Step = { says: string } | { tool: string; input: object; output: object }

const LONGEST_QUOTE = 90

/** An answer while a rule writes it. */
export class Reply {
  readonly steps: Step[] = []
  readonly paragraphs: string[] = []

  constructor(readonly language: Language) {}

  /** Adds a paragraph to the final text. */
  write(text: Text, values: TextValues = {}): void {
    this.paragraphs.push(this.#fill(text, values))
  }

  /** Says something before the next tool is called. */
  remark(text: Text, values: TextValues = {}): void {
    this.steps.push({ says: this.#fill(text, values) })
  }

  call(tool: string, input: object, output: object): void {
    this.steps.push({ tool, input, output })
  }

  /** Calls a tool that answers with memos. The client counts them. */
  look(tool: string, input: object, notes: readonly Note[]): void {
    this.call(tool, input, { memos: notes.map(({ slug }) => slug) })
  }

  /** Lists memos, each with a link to it. */
  quote(notes: readonly Note[]): void {
    const line = ({ slug, text, written }: Note) =>
      `- [${written.slice(0, 10)}](${getMemoUrl(slug)}) ${quoteOf(text, LONGEST_QUOTE)}`
    if (notes.length > 0) this.paragraphs.push(notes.map(line).join('\n'))
  }

  #fill(text: Text, values: TextValues): string {
    const escaped = Object.entries(values).map(([name, value]) => [name, asMarkdownText(String(value))])
    return fillText(text[this.language], Object.fromEntries(escaped) as TextValues)
  }
}
