/** Which memos have an unfinished text: an edit of their own, or a note about them. Their cards lead back to it. */
import { computed, ref } from 'vue'
import type { MemoRecord } from '@web/data'
import { pageStorage } from '@web/store'

type NamedMemo = Pick<MemoRecord, 'slug' | 'fake_slug'>

/** Storage tells nobody in its own window of a change. */
const changes = ref(0)

/** A text has come to this key of the storage, or gone from it. */
export function noteDraftChange(key: string): void {
  if (/^draft:(edit|annotate):/.test(key)) changes.value++
}

/** An edit that began before the service gave the memo its slug is kept under the slug of then. */
export function editDraftKey({ slug, fake_slug }: NamedMemo): string {
  const earlier = `draft:edit:${fake_slug}`
  return fake_slug && pageStorage.get(earlier) ? earlier : `draft:edit:${slug}`
}

/** The text of an unfinished edit; null when there is none. */
export const draftOf = (memo: NamedMemo): string | null => pageStorage.get(editDraftKey(memo)) || null

const SENT_NOTE = /^draft:annotate:([^:]+):sent:(\d+):/

/** The memos with a note that was sent by a page which closed before it could store it. */
const withUnstoredNote = computed(() => {
  void changes.value
  const sent = pageStorage.keys().map((key) => SENT_NOTE.exec(key))
  return new Set(sent.map((found) => found && Number(found[2]) < performance.timeOrigin && found[1]))
})

/** Where the unfinished text is kept that the memo's card leads to, an edit before a note; undefined without one. */
export function unfinishedKeyOf(memo: NamedMemo): string | undefined {
  void changes.value
  const [edit, note] = [editDraftKey(memo), `draft:annotate:${memo.slug}`]
  if (pageStorage.get(edit)) return edit
  return pageStorage.get(note) || withUnstoredNote.value.has(memo.slug) ? note : undefined
}
