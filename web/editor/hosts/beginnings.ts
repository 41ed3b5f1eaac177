/** What editors in sheets begin with. */
import { escapeText } from '@common/memos/markup'
import { getMemoUrl } from '@common/pages/memoAddress'
import { DBUtil, type MemoRecord } from '@web/data'
import { translate } from '@web/shell/i18n'
import { pageStorage } from '@web/store'
import type { KoEditorProps } from '../editorProps'
import { draftBase } from '../saving/draftBase'

/** The line by which a new memo quotes another. */
export const quoteOf = (slug: string): string =>
  `<p>${escapeText(translate('memo_list.add_linked_memo') + getMemoUrl(slug))} </p>`

/**
 * An edit from the memo's stored text. A draft of an earlier edit would be written over, so it goes to the history; with
 * `goesOn` the edit begins with it instead.
 */
export function editOfMemo({ id, slug, content, files }: MemoRecord, { goesOn = false } = {}): KoEditorProps {
  const draftKey = `draft:edit:${slug}`
  const draft = pageStorage.get(draftKey)
  const continued = (goesOn && draft) || null
  if (draft && !goesOn) void DBUtil.keepReplacedText({ slug, content: draft })
  return {
    memo_slug: slug,
    memo_id: id,
    draftKey,
    initContent: continued ?? content,
    originalContent: (continued && draftBase(draftKey)) ?? content,
    initFiles: files,
  }
}
