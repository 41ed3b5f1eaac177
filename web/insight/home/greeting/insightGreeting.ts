/*
 * Chooses the line that greets the user on the insight home. Two fixed lines are tried first, for
 * a user without insights and for a long absence; otherwise one of the statistics that reach their
 * threshold is drawn at random. The key drawn last is stored, so a choice depends on the one
 * before. The preview steps through the lines in order instead and leaves that key alone.
 */
import dayjs from 'dayjs'
import { asText, storedValue } from '@web/store'
import type { InsightGreetingStats } from './greetingStats'

export interface InsightGreeting {
  key: string
  /** Stands inside the line. */
  number: number | null
}

const START_GREETING: InsightGreeting = { key: 'start', number: null }
const LONG_ABSENCE: InsightGreeting = { key: 'long_absence', number: null }
const LONG_ABSENCE_DAYS = 30

/**
 * Counts calendar days, not spans of 24 hours: from 23:59 on 28 February to 09:00 on 31 March it
 * gives 31.
 */
const daysSinceInsight = ({ lastInsightDate }: InsightGreetingStats, now: number) =>
  lastInsightDate ? dayjs(now).startOf('day').diff(dayjs(lastInsightDate).startOf('day'), 'day') : null

interface Statistic {
  key: string
  /** Below this it is not worth saying. */
  least: number
  sample: number
  numberOf: (stats: InsightGreetingStats, now: number) => number | null
}

const STATISTICS: readonly Statistic[] = [
  { key: 'memo_total', least: 1, sample: 1284, numberOf: (stats) => stats.totalMemos },
  { key: 'memo_since_insight', least: 5, sample: 23, numberOf: (stats) => stats.memosSinceLastInsight },
  { key: 'memo_this_month', least: 5, sample: 41, numberOf: (stats) => stats.memosThisMonth },
  { key: 'days_since_insight', least: 7, sample: 12, numberOf: daysSinceInsight },
  { key: 'insight_count', least: 10, sample: 36, numberOf: (stats) => stats.insightCount },
]

const statisticsThatApply = (stats: InsightGreetingStats, now: number): InsightGreeting[] =>
  STATISTICS.flatMap(({ key, least, numberOf }) => {
    // A missing number counts as 0, which is below every threshold in the table.
    const number = numberOf(stats, now) ?? 0
    return number >= least ? [{ key, number }] : []
  })

const lastKey = storedValue('insight_home_last_greeting_key', asText())

/** One of the lines that apply, by chance, and not the same twice in a row while there is another. */
export function pickGreeting(stats: InsightGreetingStats | null, now: number): InsightGreeting {
  if (!stats || stats.insightCount === 0) return START_GREETING
  if ((daysSinceInsight(stats, now) ?? 0) > LONG_ABSENCE_DAYS) return LONG_ABSENCE
  const fitting = statisticsThatApply(stats, now)
  const fresh = fitting.length > 1 ? fitting.filter(({ key }) => key !== lastKey.read()) : fitting
  // When nothing applies, index 0 of the empty list gives undefined: no key is written and the
  // start line is returned.
  const greeting = fresh[Math.floor(Math.random() * fresh.length)]
  if (greeting) lastKey.write(greeting.key)
  return greeting ?? START_GREETING
}

/** For developers, who want to see every line. */
export function nextPreviewGreeting(
  current: InsightGreeting,
  stats: InsightGreetingStats | null,
): InsightGreeting {
  const fitting = stats ? statisticsThatApply(stats, Date.now()) : []
  const all = [
    START_GREETING,
    LONG_ABSENCE,
    ...STATISTICS.map(({ key, sample }) => fitting.find((own) => own.key === key) ?? { key, number: sample }),
  ]
  // After the last of the seven lines, 7 % 7 leads back to index 0; an unknown key, found at -1,
  // leads there too.
  return all[(all.findIndex(({ key }) => key === current.key) + 1) % all.length]!
}
