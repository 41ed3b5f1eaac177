/** Which memos have an unfinished text: an edit of their own, or a note about them. Their cards lead back to it. */
import { computed, ref } from 'vue'
import type { MemoRecord } from '@web/data'
import { type Draft, draftPlaces, readDraft } from '@web/store'

type NamedMemo = Pick<MemoRecord, 'slug' | 'fake_slug'>

const ABOUT_MEMO = /^draft:(edit|annotate):/

/** One that is being stored shows nowhere. Its page may have closed before that came to an end. */
const isUnfinished = (draft: Draft | null): boolean =>
  !!draft && (!draft.sentAt || draft.sentAt < performance.timeOrigin)

/** Storage tells nobody in its own window of a change. */
const changes = ref(0)
const unfinished = new Map<string, boolean>()

/** Hears of every draft that is written or removed, and passes on only that a text has come or gone. */
export function noteDraftChange(place: string, draft: Draft | null): void {
  if (!ABOUT_MEMO.test(place)) return
  const isThere = isUnfinished(draft)
  if (unfinished.get(place) !== isThere) changes.value++
  unfinished.set(place, isThere)
}

/** An edit that began before the service gave the memo its slug is kept under the slug of then. */
export function editDraftKey({ slug, fake_slug }: NamedMemo): string {
  const earlier = `draft:edit:${fake_slug}`
  return fake_slug && readDraft(earlier) ? earlier : `draft:edit:${slug}`
}

/** The text of an unfinished edit; null when there is none. */
export const draftOf = (memo: NamedMemo): string | null => readDraft(editDraftKey(memo))?.text ?? null

const noteKey = (slug: string) => `draft:annotate:${slug}`

/** The memos with an unfinished note. */
const withNote = computed(() => {
  void changes.value
  const notes = draftPlaces(noteKey('')).filter((place) => isUnfinished(readDraft(place)))
  return new Set(notes.map((place) => place.split(':')[2]))
})

/** The key of the unfinished text that the memo's card leads to, an edit before a note; undefined without one. */
export function unfinishedKeyOf(memo: NamedMemo): string | undefined {
  void changes.value
  const edit = editDraftKey(memo)
  if (readDraft(edit)) return edit
  return withNote.value.has(memo.slug) ? noteKey(memo.slug) : undefined
}
