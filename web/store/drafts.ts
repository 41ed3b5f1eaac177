/**
 * The words of memos that are being written. Each text, a new memo or an edit of one, is one draft: one value in local
 * storage, which every editor that shows the text reads and writes. `docs/drafts.md` tells of its whole life.
 */
import { isNumber, isRecord, isText, parseJson } from '@common/checks'
import { pageStorage } from './pageStorage'

export interface Draft {
  /** Its key in local storage. */
  readonly place: string
  /** Tells it from all others, of before too. Its files lie in the database under this name. */
  readonly id: string
  /** When its first words were written, in epoch milliseconds. */
  readonly begunAt: number
  /** HTML */
  readonly text: string
  /** The text of the memo that it takes the place of. */
  readonly replaces?: string
  /** Files belong to it, or ones of its memo were taken out. Not known of drafts that an earlier version left. */
  readonly hasFiles?: boolean
  /** It was sent then, and is being stored: no editor shows it any more. */
  readonly sentAt?: number
  /** An edit is being stored with this text: what is written from then on, in whatever window, is the next draft. */
  readonly isBeingStored?: boolean
}

const isKept = (value: unknown): value is Omit<Draft, 'place'> =>
  isRecord(value) && isText(value.id) && isNumber(value.begunAt) && isText(value.text)

export function readDraft(place: string): Draft | null {
  const stored = pageStorage.get(place)
  if (!stored) return null
  const kept = parseJson(stored)
  return isKept(kept) ? { ...kept, place } : takeOver(place, stored)
}

type DraftListener = (place: string, draft: Draft | null) => void

const listeners = new Set<DraftListener>()

function tell(place: string, draft: Draft | null): void {
  for (const listener of [...listeners]) listener(place, draft)
}

export function writeDraft(draft: Draft): void {
  const { place, ...kept } = draft
  pageStorage.set(place, JSON.stringify(kept))
  tell(place, draft)
}

export function removeDraft(place: string): void {
  pageStorage.remove(place)
  tell(place, null)
}

/** Other features keep texts of their own kind. */
const OF_MEMO = /^(draft:(new|edit|annotate)|tray_draft):?/

/** Hears of each draft that is written or removed, in this window or another one. Answers a function that ends it. */
export function onDraftChange(listener: DraftListener): () => void {
  const stopHearing = pageStorage.onOtherWindowChange((place) => {
    if (place && OF_MEMO.test(place)) listener(place, readDraft(place))
  })
  listeners.add(listener)
  return () => {
    stopHearing()
    listeners.delete(listener)
  }
}

/** Each new memo has a place of its own below the key that its editor was given. An edit has that of its memo. */
export const placeOfNew = (key: string, id: string): string => `${key}:${id}`

export const draftPlaces = (start: string): string[] =>
  pageStorage.keys().filter((place) => place.startsWith(start))

/** The drafts of new memos under this key, in the order in which they were begun. */
export const newDraftsOf = (key: string): Draft[] =>
  draftPlaces(key)
    .filter((place) => place === key || place[key.length] === ':')
    .flatMap((place) => readDraft(place) ?? [])
    .sort((a, b) => a.begunAt - b.begunAt)

/** The words of what is stored under a key, whoever keeps it. */
export function wordsIn(stored: string | null): string {
  const kept = parseJson(stored)
  return isKept(kept) ? kept.text : (stored ?? '')
}

/**
 * Earlier versions kept the text as it is, and what belongs to it under further keys. One that had been sent lay under
 * the key, the time and its id.
 */
function takeOver(place: string, text: string): Draft {
  const [, sentAt, sentId] = /:sent:(\d+):(.+)$/.exec(place) ?? []
  const [idKey, baseKey] = [`draft_id:${place}`, `unsent:base:${place}`]
  const id = sentId ?? pageStorage.get(idKey) ?? crypto.randomUUID()
  const kept = {
    id,
    // Ids began with the time.
    begunAt: Number(/^(\d+)\./.exec(id)?.[1] ?? Date.now()),
    text,
    replaces: pageStorage.get(baseKey) ?? undefined,
    sentAt: sentAt ? Number(sentAt) : undefined,
  }
  // Nobody is told: it is the same text.
  pageStorage.set(place, JSON.stringify(kept))
  // A full disk takes nothing. Then all stays as it was.
  if (pageStorage.get(place) !== text) for (const key of [idKey, baseKey]) pageStorage.remove(key)
  return { ...kept, place }
}
