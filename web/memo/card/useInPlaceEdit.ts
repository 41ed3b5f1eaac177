/** Lets a card change into the editor of its memo, and back. */
import { shallowRef } from 'vue'
import { DBUtil, type MemoRecord } from '@web/data'
import type { ClickRelPos, KoEditorProps } from '@web/editor'
import { messageBoxConfirm } from '@web/kit'
import { environment } from '@web/services'
import { pageStorage } from '@web/store'
import type { Translate } from './times'

export const loadEditor = async () => (await import('@web/editor')).KoEditor

/** An edit that began before the service gave the memo its slug is kept under the slug of then. */
function draftKeyOf({ slug, fake_slug }: MemoRecord): string {
  const earlier = `draft:edit:${fake_slug}`
  return fake_slug && pageStorage.get(earlier) ? earlier : `draft:edit:${slug}`
}

/** The text of an unfinished edit; null when there is none. */
export const draftOf = (memo: MemoRecord): string | null => pageStorage.get(draftKeyOf(memo)) || null

/** Where in the text the click was that began the editing, so that the caret goes there. */
export function clickInText(event: MouseEvent | undefined, text: Element | null): ClickRelPos | undefined {
  if (!event || !text) return undefined
  const { left, top } = text.getBoundingClientRect()
  const { clientX, clientY } = event
  const paragraphs = [...text.querySelectorAll('p')]
  const index = paragraphs.findIndex((paragraph) => paragraph.contains(event.target as Node))
  const paragraph =
    index < 0 ? undefined : { index, relY: paragraphs[index]!.getBoundingClientRect().top - top }
  return { relX: clientX - left, relY: clientY - top, clientX, clientY, paragraph }
}

export function useInPlaceEdit(t: Translate) {
  /** What the editor begins with; null while the card shows the memo. */
  const editing = shallowRef<KoEditorProps | null>(null)

  /** Answers whether the memo is being edited now. */
  async function begin(
    memo: MemoRecord,
    clickRelPos: ClickRelPos | undefined,
    isDirect: boolean,
  ): Promise<boolean> {
    const draft = draftOf(memo)
    const answer = draft === null ? null : await askAboutDraft()
    // Whoever only closes the question has decided nothing: the draft waits.
    if (answer === 'close') return false
    if (draft !== null && answer === 'cancel') await discardDraft(memo, draft)
    const continued = answer === 'confirm' ? draft : null
    // The memo stays in sight until the editor can take its place.
    const { draftBase, noteDraftBase } = await import('@web/editor')
    if (continued === null) noteDraftBase(draftKeyOf(memo), null)
    editing.value = {
      memo_slug: memo.slug,
      memo_id: memo.id,
      draftKey: draftKeyOf(memo),
      initContent: continued ?? memo.content,
      originalContent: (continued === null ? null : draftBase(draftKeyOf(memo))) ?? memo.content,
      initFiles: memo.files,
      autoFocus: true,
      clickRelPos: continued === null ? clickRelPos : undefined,
      http_direct: isDirect,
    }
    return true
  }

  const askAboutDraft = () =>
    messageBoxConfirm(t('components.Memo.draftConfirmMsg'), {
      title: t('components.Memo.draftConfirmTitle'),
      confirmButtonText: t('components.Memo.draftConfirmOk'),
      cancelButtonText: t('components.Memo.draftConfirmCancel'),
      returnAction: true,
    })

  /** It stays among the memo's saved states: nothing that was written is lost by one click. */
  async function discardDraft(memo: MemoRecord, content: string) {
    const { clock, log } = environment
    log.warn(`The draft of ${memo.slug} was discarded`)
    await DBUtil.insertHistory({ slug: memo.slug, content, timestamp: clock.now() })
    pageStorage.remove(draftKeyOf(memo))
  }

  return { editing, begin, end: () => void (editing.value = null) }
}
