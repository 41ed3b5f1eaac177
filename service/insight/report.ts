/** Writes a report of the memos that were read: their figures, and quotes that refer to them. */
import type { InsightReferenceMemo } from '@common/insight/records'
import { fillText, type Language, type Text, type TextValues } from '@common/texts/define'
import insightTexts from '@common/texts/insightService'
import { simulatedLine } from '../simulation/ai'
import { asMarkdownText, keywordsOf } from '../words'
import { PERSPECTIVES, type Choose } from './perspectives'
import { excerptOf, groupsOf, topTagsOf, type ReadMemo } from './reading'

const { report: texts, perspectives } = insightTexts.texts
const MOST_TAGS = 5
const MOST_QUOTES = 6

export interface Report {
  content: string
  ref_slugs: InsightReferenceMemo[]
}

interface Angle {
  heading: Text
  question: Text
  choose: Choose
}

/**
 * The slice is a copy, so reversing it leaves the caller's order alone. Of ten memos it answers
 * the tenth down to the fifth.
 */
const newest: Choose = (memos) => memos.slice(-MOST_QUOTES).reverse()

/**
 * Ranks memos by how many of the prompt's keywords their text or tags contain, newest first among
 * equals. Memos without a hit are dropped, so a prompt that fits nothing gives an empty answer.
 * Cutting each group to six loses nothing, as a report quotes no more than that.
 */
function fittingPrompt(prompt: string): Choose {
  const keywords = keywordsOf(prompt)
  return (memos) =>
    groupsOf(memos, ({ text, tags }) => {
      const words = `${text} ${tags.join(' ')}`.toLowerCase()
      // One key per memo, its number of hits. groupsOf orders by the size of a group, hence the
      // second sort: a single memo with 2 hits must come before nine with 1.
      return [keywords.filter((keyword) => words.includes(keyword)).length]
    })
      .filter(([hits]) => hits > 0)
      .sort(([a], [b]) => b - a)
      .flatMap(([, group]) => newest(group))
}

/** A built-in perspective, a prompt of the user's, or neither: memos that the user chose. */
function angleOf(templateId: number, prompt: string): Angle {
  // Perspectives that users made have ids from 1001 on, and chosen memos have 0, so neither is
  // found here and the prompt decides.
  const builtIn = PERSPECTIVES.find(({ id }) => id === templateId)
  if (builtIn) return { ...perspectives[builtIn.key], choose: builtIn.choose }
  if (prompt) return { heading: texts.matching, question: texts.question, choose: fittingPrompt(prompt) }
  return { heading: texts.chosen, question: texts.question, choose: newest }
}

/** There is at least one memo, and the oldest comes first. */
export function writeReport(
  memos: readonly ReadMemo[],
  { template_id, prompt, language }: { template_id: number; prompt: string; language: Language },
): Report {
  const say = (text: Text, values?: TextValues) => fillText(text[language], values)
  const angle = angleOf(template_id, prompt)
  // Repeats go before the cut, or a memo chosen under several tags would take up more than one of
  // the six places. The Set keeps the first place of each.
  const found = [...new Set(angle.choose(memos))].slice(0, MOST_QUOTES)
  const quoted = found.length > 0 ? found : newest(memos)
  const days = new Set(memos.map(({ day }) => day)).size
  const span = { count: memos.length, days, first: memos[0]!.day, last: memos.at(-1)!.day }

  // A memo counts under each of its top tags, so these figures can add up to more than the number
  // of memos.
  const tagLines = groupsOf(memos, topTagsOf)
    .slice(0, MOST_TAGS)
    // Without its "#": who copies the report into a memo wants no tags named "food：30".
    .map(([tag, { length }]) => `- ${say(texts.tagLine, { tag: asMarkdownText(tag), count: length })}`)
  const quotes = quoted.map((memo, index) => {
    const text = asMarkdownText(excerptOf(memo)) || say(texts.noText)
    return `- ${say(texts.quote, { day: memo.day, text })} [MEMO](${index + 1})`
  })
  // Blank lines part the paragraphs, while tag lines and quotes are joined by single line breaks,
  // so that each stays one Markdown list.
  const paragraphs = [
    say(days > 1 ? texts.span : texts.oneDay, span),
    ...(tagLines.length > 0 ? [`## ${say(texts.subjects)}`, tagLines.join('\n')] : []),
    `## ${say(angle.heading)}`,
    ...(found.length > 0 ? [] : [say(texts.nothing)]),
    quotes.join('\n'),
    `## ${say(texts.closing)}`,
    say(angle.question),
    `> ${simulatedLine(language)}`,
  ]
  // Numbered from the same array as the quotes, so [MEMO](2) is the entry with index_number 2.
  // Both must keep its order.
  return {
    content: paragraphs.join('\n\n'),
    ref_slugs: quoted.map(({ slug }, index) => ({ index_number: index + 1, slug })),
  }
}
