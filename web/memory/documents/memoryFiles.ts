import { isRecord, isText, parseJson } from '@common/checks'
import { pageStorage } from '@web/store'

/** "user.md" is the profile, "memory.md" the memory. */
export type MemoryFile = 'user' | 'memory'

/** An edit that is not saved yet. */
export interface DocumentDraft {
  /** The document that the user began with. */
  over: string
  text: string
  /** An edit of a document that is no more: it was made anew, or changed on another device. */
  earlier: string | null
}

/** The draft as it stands to this document, which may be another one than the user began with. */
export function readDraft(stored: string | null, document: string): DocumentDraft | null {
  if (stored === null) return null
  const draft = parseJson(stored)
  // Older clients kept the text alone.
  if (!isRecord(draft) || !isText(draft.text)) return { over: document, text: document, earlier: stored }
  const earlier = isText(draft.earlier) ? draft.earlier : null
  if (draft.over === document) return { over: document, text: draft.text, earlier }
  return { over: document, text: document, earlier: draft.text === draft.over ? earlier : draft.text }
}

/** An edit outlasts closing the settings and quitting, until it is saved or cancelled. */
export function draftOf(file: MemoryFile) {
  const key = `draft:memory-${file}`
  return {
    isKept: () => pageStorage.get(key) !== null,
    read: (document: string) => readDraft(pageStorage.get(key), document),
    write: (draft: DocumentDraft | null) => pageStorage.set(key, draft && JSON.stringify(draft)),
  }
}
