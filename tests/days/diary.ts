/** What becomes of the words of a day. */
import type { Field } from './acts/fields'

export class Diary {
  /** Every word that somebody has typed, on either device. */
  readonly typed = new Set<string>()
  /** Those of memos that the user put into the recycle bin at some time. There they may stay. */
  readonly deleted = new Set<string>()
  /** Those of memos that came back from there. What was written in one while it was gone has become a memo of its own. */
  readonly restored = new Set<string>()
  /** Those that the user gave up for good. */
  readonly erased = new Set<string>()
  /** What stands in fields that are no memos, by their names. */
  readonly fields = new Map<Field, string>()

  delete(words: readonly string[]): void {
    for (const word of words) this.deleted.add(word)
  }

  restore(words: readonly string[]): void {
    for (const word of words) this.restored.add(word)
  }

  erase(words: readonly string[]): void {
    for (const word of words) this.erased.add(word)
  }
}
