/** The road from the editor into the local database. */
import { DBUtil, type DraftName, type MemoFile, type MemoRecord } from '@web/data'
import type { KoEditorProps } from '../editorProps'
import type { Original } from './useWorkingCopy'

declare module '@web/services/eventBus' {
  interface BusEvents {
    /** The user wrote a new memo. It is stored. */
    newMemoCreated: MemoRecord
  }
}

/** A memo as the editor hands it over. */
interface MemoSavePayload {
  /** HTML */
  content: string
  source: 'web' | 'mobile'
  /** All that is attached, in order. Files that are not uploaded yet have the id 0 and hold the file itself. */
  files: MemoFile[]
}

/** Stores an edit, and ends its draft in the same change. */
export async function saveEdit(
  { content, source, files }: MemoSavePayload,
  original: Original,
  draft: DraftName | undefined,
  { isPinWindow }: Pick<KoEditorProps, 'isPinWindow'>,
): Promise<MemoRecord | Error> {
  const { memo_slug: slug = '', memo_id } = original
  const edit = {
    slug,
    memo_id,
    content,
    source,
    original: original.text,
    attachments: files,
    originalAttachments: original.files,
    begunAt: draft?.begunAt,
  }
  return DBUtil.editMemo(edit, isPinWindow, draft)
}

/** What to tell the user about a memo that could not be stored. */
export function saveFailureText(error: Error, translate: (key: string) => string): string {
  // The disk refuses a single write, or the whole change at its end.
  if (/^(QuotaExceeded|Abort)Error$/.test(error.name)) return translate('koeditor.message.abort_error')
  return error.name === 'MemoNotFound' ? error.message : translate('koeditor.message.saveError')
}
