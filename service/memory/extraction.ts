/** Makes a memory of memos by counting: each fragment says what so many of them have in common. */
import type { MemoryDocs, MemoryItem } from '@common/memory'
import { fillText, type Language, type Text, type TextValues } from '@common/texts/define'
import memoryTexts from '@common/texts/memoryService'
import { CUES, excerptOf, groupsOf, topTagsOf, type ReadMemo } from '../insight/reading'
import { simulatedLine } from '../simulation/ai'
import { asMarkdownText } from '../words'

const { fragments: texts, documents, chat } = memoryTexts.texts
const MOST_TAGS = 150
const MOST_DAYS = 5
const MOST_LINES = 30
/** What only one memo says is no pattern. */
const LEAST_EVIDENCE = 2
/**
 * Six hours each, in the order of the day, since hour / 6 rounded down is the index: 5 gives
 * night, 6 morning and 23 evening.
 */
const TIMES_OF_DAY = ['night', 'morning', 'afternoon', 'evening'] as const
/**
 * Each name is a key of both CUES and the texts, and becomes the fragment's kind. A memo can match
 * several of them.
 */
const CUED_KINDS = ['goals', 'values', 'emotions', 'relationships'] as const

/**
 * The evidence holds the memos themselves, because fragmentsOf needs both their number and an
 * excerpt.
 */
type Finding = Pick<MemoryItem, 'type' | 'kind'> & { text: Text; values?: TextValues; evidence: ReadMemo[] }

/** Each is one batch of the work. */
export const FINDERS: readonly ((memos: readonly ReadMemo[]) => Finding[])[] = [
  (memos) =>
    groupsOf(memos, ({ tags }) => tags)
      .slice(0, MOST_TAGS)
      .map(([tag, evidence]) => ({
        type: 'fact',
        kind: 'interests',
        text: texts.tag,
        values: { tag },
        evidence,
      })),
  (memos) =>
    groupsOf(memos, ({ hour }) => [TIMES_OF_DAY[Math.floor(hour / 6)]!])
      .slice(0, 1)
      .map(([time, evidence]) => ({ type: 'trait', kind: 'habits', text: texts[time], evidence })),
  (memos) =>
    groupsOf(memos, ({ text }) => CUED_KINDS.filter((kind) => CUES[kind].test(text))).map(
      ([kind, evidence]) => ({
        type: 'trait',
        kind,
        text: texts[kind],
        evidence,
      }),
    ),
  (memos) =>
    groupsOf(memos, ({ day }) => [day])
      .slice(0, MOST_DAYS)
      .map(([day, evidence]) => ({
        type: 'event',
        kind: 'life',
        text: texts.busyDay,
        values: { day },
        evidence,
      })),
]

/**
 * Ids are given after the filter and so have no gaps: findings with 5, 1 and 3 memos become
 * fragments 1 and 2. The excerpt is taken from the last memo of the evidence, which the filter
 * guarantees to exist, and it would replace a value named text.
 */
export const fragmentsOf = (findings: readonly Finding[], language: Language): MemoryItem[] =>
  findings
    .filter(({ evidence }) => evidence.length >= LEAST_EVIDENCE)
    .map(({ type, kind, text, values, evidence }, index) => ({
      id: index + 1,
      type,
      kind,
      content: fillText(text[language], { ...values, text: excerptOf(evidence.at(-1)!) }),
      evidence_count: evidence.length,
    }))

/** There is at least one memo, and the oldest comes first. */
export function writeDocs(
  memos: readonly ReadMemo[],
  fragments: readonly MemoryItem[],
  language: Language,
): MemoryDocs {
  const say = (text: Text, values?: TextValues) => fillText(text[language], values)
  // The days are simply those of the first and last memo, so an unsorted list would give a wrong
  // span, and an empty one throws here.
  const basis = say(documents.basis, { count: memos.length, first: memos[0]!.day, last: memos.at(-1)!.day })
  const write = (title: Text, belongs: (fragment: MemoryItem) => boolean) => {
    // The filter makes a new array, so sorting does not disturb the order of the fragments that
    // the caller holds. Equal counts keep that order. The chat finds its clues by the leading dash
    // and space of these lines.
    const lines = fragments
      .filter(belongs)
      .sort((a, b) => b.evidence_count - a.evidence_count)
      .slice(0, MOST_LINES)
      .map(
        ({ content, evidence_count }) =>
          `- ${say(documents.line, { content: asMarkdownText(content), count: evidence_count })}`,
      )
    // Without a fitting fragment the document still has its title, notice and basis, only no list.
    return `${[`# ${say(title)}`, `> ${simulatedLine(language)}`, basis, lines.join('\n')].join('\n\n')}\n`
  }
  // The two conditions are opposites, so no fragment is in both or in neither: habits and cued
  // kinds go to the user document, tags and busy days to the other.
  return {
    user_md: write(documents.user, ({ type }) => type === 'trait'),
    memory_md: write(documents.memory, ({ type }) => type !== 'trait'),
  }
}

export function questionsOf(memos: readonly ReadMemo[], language: Language): string[] {
  // Without any group the empty array leaves tag undefined, and the plain question is asked.
  const [tag] = groupsOf(memos, topTagsOf)[0] ?? []
  return [tag ? fillText(chat.question[language], { tag }) : chat.plainQuestion[language]]
}
