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

/** So many may become memos before local storage is on the disk: they wait while an import is writing. */
const MOST_STORED_IDS = 20

export interface DraftName {
  /** The text's key in local storage. */
  key: string
  /** Tells this draft from others that the key held before. */
  id: string
  /** When its first words were written. */
  begunAt?: number
}

export const getDraft = ({ database }: DataContext, key: string): Promise<DraftRecord | undefined> =>
  database.drafts.get(key)

export const saveDraftFiles = (
  { database }: DataContext,
  key: string,
  files: readonly MemoFile[],
): Promise<void> =>
  database.transaction('rw', database.drafts, async () => {
    const { storedIds } = (await database.drafts.get(key)) ?? {}
    if (files.length || storedIds) await database.drafts.put({ key, storedIds, files: toPlain([...files]) })
    else await database.drafts.delete(key)
  })

/** The keys of the drafts that hold files: signing out would lose those too. */
export const draftsWithFiles = async ({ database }: DataContext): Promise<string[]> =>
  await database.drafts.filter(({ files }) => files.length > 0).primaryKeys()

/** Call it inside the change that makes the draft a memo. */
export async function endDraft({ database }: DataContext, { key, id }: DraftName): Promise<void> {
  const { storedIds = [] } = (await database.drafts.get(key)) ?? {}
  await database.drafts.put({ key, storedIds: [...storedIds, id].slice(-MOST_STORED_IDS), files: [] })
}
