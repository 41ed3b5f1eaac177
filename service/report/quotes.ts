import type { AnnualReport } from '@common/service/annualReport'
import { anyOf, type Reader, type YearMemo } from './yearMemo'

const MOST_QUOTES = 5
/** Tags and addresses part a line: a quote is always a run of the memo's own characters. */
const NO_PROSE = /\n|#[^\s#]+|https?:\/\/\S+/
const SENTENCE_END = /(?<=[。！？][”」]?)(?![”」])|(?<=[.!?])\s+/
/** Words with which people draw a conclusion. */
const REFLECTION = anyOf(
  '原来 其实 不是 而是 才 往往 常常 一样 最重要',
  'but because often always never only instead realise realize learn',
)

export interface Sentence {
  content: string
  score: number
}

/** How long it reads: a Chinese character takes about as long as three letters. */
const readingLength = (text: string) => Buffer.byteLength(text)

/** The sentence of a memo that best stands alone, if it has any. */
export function bestSentence({ text, content }: YearMemo): Sentence | null {
  let best: Sentence | null = null
  for (const piece of text.split(NO_PROSE).flatMap((line) => line.split(SENTENCE_END))) {
    const sentence = piece.trim()
    const length = readingLength(sentence)
    if (length < 12 || length > 240) continue
    const score =
      Number(content.includes(`<mark>${sentence}`)) * 4 +
      Number(REFLECTION.test(sentence)) * 2 +
      Number(length >= 45 && length <= 130) * 2 +
      Number(/[。.！!]$/.test(sentence)) -
      Number(/[\d:：]/.test(sentence))
    if (!best || score > best.score) best = { content: sentence, score }
  }
  return best
}

/** The best sentences, in the order of the year. Each month has its turn before any has a second. */
export function quoteReader(): Reader<AnnualReport['report_data']['quotes']> {
  const byMonth = new Map<string, (Sentence & { time: string })[]>()
  return {
    read(memo) {
      const sentence = bestSentence(memo)
      const month = memo.time.slice(0, 7)
      const kept = byMonth.get(month) ?? []
      if (!sentence || kept.some(({ content }) => content === sentence.content)) return
      kept.push({ ...sentence, time: memo.time })
      byMonth.set(month, kept.sort((a, b) => b.score - a.score).slice(0, MOST_QUOTES))
    },
    result: () =>
      [...byMonth.values()]
        .flatMap((sentences) => sentences.map((sentence, turn) => ({ ...sentence, turn })))
        .sort((a, b) => a.turn - b.turn || b.score - a.score)
        .filter(({ content }, index, all) => all.findIndex((other) => other.content === content) === index)
        .slice(0, MOST_QUOTES)
        .sort((a, b) => a.time.localeCompare(b.time))
        .map(({ content }) => ({ content })),
  }
}
