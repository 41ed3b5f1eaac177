/**
 * What a memo's text was when an edit of it began. A draft may wait for long, and another device may write to the memo
 * meanwhile: whoever goes on with the draft must not write over that.
 */
import { pageStorage } from '@web/store'

/** It stays and goes with the draft. */
const keyOf = (draftKey: string) => `unsent:base:${draftKey}`

/** Null where nothing is known of it. */
export const draftBase = (draftKey: string): string | null => pageStorage.get(keyOf(draftKey))

/** Drafts are written with every key, and each time over the same text. Null forgets it. */
export function noteDraftBase(draftKey: string, text: string | null): void {
  if (draftBase(draftKey) !== text) pageStorage.set(keyOf(draftKey), text)
}
