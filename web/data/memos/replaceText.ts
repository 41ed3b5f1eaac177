import type { DataContext } from '../context'
import { keepReplacedText } from '../history'
import type { MemoFile, MemoRecord } from '../records'
import { afterWrite } from './afterWrite'
import { applyEdit, findMemo, MemoNotFound } from './editMemo'
import { changeMemos, storeMemo } from './storeMemos'

/**
 * Puts another text in the place of all that a memo says, and keeps that among its saved states. The attachments stay;
 * `changedFile` is laid over the one with its id.
 */
export async function replaceMemoText(
  context: DataContext,
  { id, slug }: Pick<MemoRecord, 'id' | 'slug'>,
  content: string,
  changedFile?: Pick<MemoFile, 'id'> & Partial<MemoFile>,
): Promise<MemoRecord | Error> {
  try {
    const memo = await changeMemos(context, async () => {
      const stored = await findMemo(context, id, slug)
      if (!stored) throw new MemoNotFound()
      if (stored.content !== content) await keepReplacedText(context, stored, content)
      if (changedFile) {
        const files = stored.files?.map((file) =>
          file.id === changedFile.id ? { ...file, ...changedFile } : file,
        )
        await storeMemo(context, { ...stored, files })
      }
      return applyEdit(context, { memo_id: stored.id, content })
    })
    return await afterWrite(context, memo, false)
  } catch (error) {
    return error as Error
  }
}

/**
 * Brings back a text that the editor kept on this device. It is an edit like any other: stored at once, and
 * sent with the next sync. The attachments stay as they are.
 */
export const restoreLocalHistoryDraft = (
  context: DataContext,
  slug: string,
  content: string,
): Promise<MemoRecord | Error> => replaceMemoText(context, { slug }, content)
