/**
 * What was put into a memo that is not sent yet, beside its text: local storage, where the text is, cannot hold
 * files.
 *
 * Local storage also reaches the disk half a second late, the database at once. When the client is killed right
 * after a memo was stored, the text it was written from is still there at the next start, perhaps without its last
 * words. So every draft has an id, and the memo's storing notes it in the same transaction.
 */
import type { DataContext } from './context'
import { toPlain } from './plain'
import type { DraftRecord, MemoFile } from './records'

export interface DraftName {
  /** The text's key in local storage. */
  key: string
  /** Tells this draft from others that the key held before; missing for one that has no text yet. */
  id?: string
}

export const getDraft = ({ database }: DataContext, key: string): Promise<DraftRecord | undefined> =>
  database.drafts.get(key)

export const saveDraftFiles = (
  { database }: DataContext,
  key: string,
  files: readonly MemoFile[],
): Promise<void> =>
  database.transaction('rw', database.drafts, async () => {
    const { storedId } = (await database.drafts.get(key)) ?? {}
    if (files.length || storedId) await database.drafts.put({ key, storedId, files: toPlain([...files]) })
    else await database.drafts.delete(key)
  })

/** Whether signing out would lose files that belong to no memo yet. */
export const hasDraftFiles = async ({ database }: DataContext): Promise<boolean> =>
  (await database.drafts.filter(({ files }) => files.length > 0).count()) > 0

/** Call it inside the change that makes the draft a memo. */
export const endDraft = ({ database }: DataContext, { key, id }: DraftName): Promise<unknown> =>
  database.drafts.put({ key, storedId: id, files: [] })
