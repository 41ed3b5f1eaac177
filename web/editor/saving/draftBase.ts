/**
 * What a memo's text was when an edit of it began. A draft may wait for long, and another device may write to the memo
 * meanwhile: whoever goes on with the draft must not write over that.
 */
import { textDigest } from '@common/service/signature'
import { pageStorage } from '@web/store'

/** It stays and goes with the draft. */
const keyOf = (draftKey: string) => `unsent:base:${draftKey}`

/** Drafts are written with every key, and each time over the same text. */
let last = { text: '', digest: textDigest('') }
function digestOf(text: string): string {
  if (text !== last.text) last = { text, digest: textDigest(text) }
  return last.digest
}

/** Null forgets it. */
export const noteDraftBase = (draftKey: string, text: string | null): void =>
  pageStorage.set(keyOf(draftKey), text === null ? null : digestOf(text))

/** What an edit that goes on with the draft has replaced: this text, or one that is not known any more. */
export function draftBase(draftKey: string, text: string): string {
  const known = pageStorage.get(keyOf(draftKey))
  return known === null || known === digestOf(text) ? text : ''
}
