/** A memo as the agent reads it. */
export interface Note {
  slug: string
  /** Plain text, never empty. */
  text: string
  tags: string[]
  /** When it was written, on the user's clock: "2025-03-04 09:15". */
  written: string
}

/** All that the agent knows: the live memos of one account. */
export interface Notebook {
  count(): number
  newest(limit: number): Note[]
  /** Those that hold the words, the closest first. Of very many it answers a part, and says so. */
  search(words: readonly string[]): { notes: Note[]; hasMore: boolean }
  bySlugs(slugs: readonly string[]): Note[]
  /** Those that share most words with a memo. */
  neighbours(note: Note, limit: number): Note[]
  random(limit: number): Note[]
  /** Written on today's date in earlier years. */
  onThisDay(limit: number): Note[]
}
