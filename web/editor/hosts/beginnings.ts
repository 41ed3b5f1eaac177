/** What editors outside of the home list begin with. */
import { escapeText } from '@common/memos/markup'
import { getMemoUrl } from '@common/pages/memoAddress'
import { editDraftKey } from '@web/content/text/memoDrafts'
import { DBUtil, type MemoRecord } from '@web/data'
import { messageBoxConfirm } from '@web/kit'
import { environment } from '@web/services'
import { translate } from '@web/shell/i18n'
import { readDraft, removeDraft } from '@web/store'
import type { KoEditorProps } from '../editorProps'
import { isTextShown } from '../saving/openEditors'

/** The line by which a new memo quotes another. */
export const quoteOf = (slug: string): string =>
  `<p>${escapeText(translate('memo_list.add_linked_memo') + getMemoUrl(slug))} </p>`

/** An edit of the memo. It goes on with the draft of an earlier one, where there is one. */
export const editOfMemo = (memo: MemoRecord): KoEditorProps => ({
  memo_slug: memo.slug,
  memo_id: memo.id,
  draftKey: editDraftKey(memo),
  initContent: memo.content,
  initFiles: memo.files,
})

const askAboutDraft = () =>
  messageBoxConfirm(translate('components.Memo.draftConfirmMsg'), {
    title: translate('components.Memo.draftConfirmTitle'),
    confirmButtonText: translate('components.Memo.draftConfirmOk'),
    cancelButtonText: translate('components.Memo.draftConfirmCancel'),
    returnAction: true,
  })

/** It stays among the memo's saved states: nothing that was written is lost by one click. */
async function discardDraft(slug: string, draftKey: string) {
  const draft = readDraft(draftKey)
  if (!draft) return
  environment.log.warn(`The draft of ${slug} was discarded`)
  await DBUtil.keepReplacedText({ slug, content: draft.text })
  removeDraft(draftKey)
  await DBUtil.endDraft(draft)
}

/** Begins an edit. Where an earlier one was left unfinished, the user says what becomes of it; null when they don't. */
export async function beginEdit(memo: MemoRecord): Promise<KoEditorProps | null> {
  // Another device may have written to it just now: "memo-updated" tells.
  void DBUtil.lookForNews()
  const draftKey = editDraftKey(memo)
  const draft = readDraft(draftKey)
  // What is being written in another window is not unfinished: both show it from now on.
  if (!draft || (await isTextShown(draft.id))) return editOfMemo(memo)
  const answer = await askAboutDraft()
  if (answer === 'close') return null
  if (answer === 'cancel') await discardDraft(memo.slug, draftKey)
  // A sync may have come while the question stood.
  const stored = await DBUtil.findMemo(memo.id, memo.slug).catch(() => undefined)
  return editOfMemo(stored ?? memo)
}
