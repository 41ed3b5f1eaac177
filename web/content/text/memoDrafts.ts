/** Which memos have an unfinished text: an edit of their own, or a note about them. Their cards lead back to it. */
import { ref } from 'vue'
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

/** Where the unfinished text is kept that the memo's card leads to, an edit before a note; undefined without one. */
export function unfinishedKeyOf(memo: NamedMemo): string | undefined {
  void changes.value
  return [editDraftKey(memo), `draft:annotate:${memo.slug}`].find((key) => pageStorage.get(key))
}
