/** A memo as the rules of the report read it. */
export interface YearMemo {
  /** HTML */
  content: string
  /** What a reader sees. */
  text: string
  /** Characters as all statistics count them. */
  length: number
  tags: string[]
  /** On the user's clock: "2025-03-09 22:30:00". */
  time: string
}

/** One part of the report. It sees each memo of the year once, the oldest first, and keeps only what it needs. */
export interface Reader<Result> {
  read(memo: YearMemo): void
  result(): Result
}

/** Counts how often each key comes. */
export class Tally extends Map<string, number> {
  add(key: string): void {
    this.set(key, (this.get(key) ?? 0) + 1)
  }

  /** The most frequent first; of equals, the one that came first. */
  ranking(): [key: string, count: number][] {
    return [...this].sort(([, a], [, b]) => b - a)
  }
}

/** Finds any of these words: Chinese ones anywhere, English ones as whole words in their common forms. */
export const anyOf = (chinese: string, english: string): RegExp =>
  new RegExp(
    `${chinese.replaceAll(' ', '|')}|\\b(?:${english.replaceAll(' ', '|')})(?:s|es|d|ed|ing)?\\b`,
    'i',
  )

/** "3 月 9 日" */
export const dayText = (time: string): string =>
  `${Number(time.slice(5, 7))} 月 ${Number(time.slice(8, 10))} 日`
