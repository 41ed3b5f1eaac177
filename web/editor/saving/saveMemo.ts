/** The road from the editor into the local database. */
import type { KoEditorProps } from '../editorProps'
import { DBUtil, isLocal, isLocalSlug, type MemoFile, type MemoRecord } from '@web/data'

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
  /** "human" or "paste"; only new memos say it. */
  memo_from?: string
  /** All that is attached, in order. Files that are not uploaded yet have the id 0 and hold the file itself. */
  files: MemoFile[]
  /** When the editor opened; only edits say it. */
  begunAt?: number
}

type EditedMemo = Pick<
  KoEditorProps,
  'memo_id' | 'originalContent' | 'initFiles' | 'isPinWindow' | 'http_direct'
> & {
  memo_slug: string
}

const isUploaded = ({ id }: MemoFile) => !!id && !isLocal(id)

export async function saveEdit(
  { content, source, files, begunAt }: MemoSavePayload,
  { memo_slug, memo_id, originalContent, initFiles, isPinWindow, http_direct }: EditedMemo,
): Promise<MemoRecord | Error> {
  if (http_direct && !DBUtil.isOffline && !isLocalSlug(memo_slug)) {
    if (!files.every(isUploaded)) return new Error('A file is not uploaded yet')
    const ids = files.map(({ id }) => id)
    const saved = await DBUtil.editMemoDirect(memo_slug, content, source, ids)
    return typeof saved === 'object' ? saved : new Error('The service refused the change')
  }
  const edit = {
    slug: memo_slug,
    memo_id,
    content,
    source,
    original: originalContent,
    attachments: files,
    originalAttachments: initFiles,
    begunAt,
  }
  return DBUtil.editMemo(edit, isPinWindow)
}

/** What to tell the user about a memo that could not be stored. */
export function saveFailureText(error: Error, translate: (key: string) => string): string {
  // The disk refuses a single write, or the whole change at its end.
  if (/^(QuotaExceeded|Abort)Error$/.test(error.name)) return translate('koeditor.message.abort_error')
  return error.name === 'MemoNotFound' ? error.message : translate('koeditor.message.saveError')
}
