/** Answers a question with the account's memos: by its words, its tags and the period that it names. */
import { timeZoneOf } from '../accounts/timeZone'
import type { Backend } from '../backend'
import { zoneClock } from '../time'
import { keywordsOf, memosWithTag, newestMemos, rankMemos, type MemoScope, type RankedMemo } from '../words'
import { periodIn } from './periods'

export interface Question {
  /** What is left without tags and period. */
  text: string
  keywords: string[]
  tags: string[]
  /** The first and the last day. */
  days: { first: string; last: string } | null
  period: MemoScope['period']
}

const TAG = /#([^\s#，。？！、,?!]+)/g

export function readQuestion(backend: Backend, account: number, question: string): Question {
  const tags: string[] = []
  let text = question.replace(TAG, (_, run: string) => {
    // Chinese goes on right behind a tag. What is no tag of the account counts as words.
    for (let length = run.length; length > 0; length--) {
      const [path, rest] = [run.slice(0, length), run.slice(length)]
      if (/^[a-z\d]/i.test(rest) || !memosWithTag(backend, account, path).length) continue
      tags.push(path)
      return ` ${rest}`
    }
    return ` ${run}`
  })

  const clock = zoneClock(timeZoneOf(backend, account))
  const named = periodIn(text, clock.textOf(backend.now()).slice(0, 10))
  if (named) text = text.replace(named.words, ' ')
  const read = { text, keywords: keywordsOf(text), tags }
  if (!named) return { ...read, days: null, period: undefined }
  const [from = 0, to = 0] = named.days.map((day) => clock.momentOf(day) ?? 0)
  return {
    ...read,
    days: { first: named.days[0], last: clock.textOf(to - 1).slice(0, 10) },
    period: { from, to },
  }
}

/** At most twenty, the best first. A question of tags or a period alone gets the newest of them. */
export function searchMemos(backend: Backend, account: number, question: Question): RankedMemo[] {
  const { text, keywords, tags, period } = question
  if (keywords.length) return rankMemos(backend, account, text, { tags, period })
  if (!tags.length && !period) return []
  return newestMemos(backend, account, { tags, period }).map((memo) => ({ memo, relevance: 1 }))
}
