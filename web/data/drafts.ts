/**
 * What the database has of the texts that are being written: their files, which local storage, where the words are,
 * cannot hold, and which drafts are over.
 *
 * Local storage reaches the disk half a second late, the database at once. When the client is killed right after a memo
 * was stored, the draft that it was made of is still there at the next start, perhaps without its last words. So the
 * memo's storing notes in the same transaction that the draft is over.
 */
import type { DataContext } from './context'
import { toPlain } from './plain'
import type { DraftFiles } from './records'

/** The row that names the drafts which are over. */
const OVER = 'over'

/** So many may end before local storage is on the disk: they wait while an import is writing. */
const MOST_NAMED = 100

export interface DraftName {
  /** That of the editors which show the draft. */
  key: string
  /** Tells this draft from all others. */
  id: string
  /** When its first words were written. */
  begunAt?: number
}

export interface KeptDrafts {
  /** The ids of those that became memos or were given up. */
  over: string[]
  /** The files of the others, by their id. */
  files: Map<string, DraftFiles>
}

/** What is here of the drafts of one editor. */
export async function getDrafts({ database }: DataContext, key: string): Promise<KeptDrafts> {
  const rows = await database.drafts.toArray()
  // Earlier versions had one row for all drafts of an editor.
  const own = rows.filter((row) => row.of === key || (row.key === key && row.files.length > 0))
  return {
    over: rows.flatMap(({ storedIds = [] }) => storedIds),
    files: new Map(own.map((row) => [row.key, { files: row.files, removed: row.removed }])),
  }
}

export const getDraftFiles = ({ database }: DataContext, id: string): Promise<DraftFiles | undefined> =>
  database.drafts.get(id)

const NO_FILES: DraftFiles = { files: [] }

/**
 * Keeps the files that an editor shows. `before` is what it knew of them: what another editor of the draft has put in or
 * taken out since stays so.
 */
export const saveDraftFiles = (
  { database }: DataContext,
  { key, id }: DraftName,
  own: DraftFiles,
  before = NO_FILES,
): Promise<void> =>
  database.transaction('rw', database.drafts, async () => {
    const { drafts } = database
    // The memo may have been stored while this waited.
    if ((await drafts.get(OVER))?.storedIds?.includes(id)) return
    const there = (await drafts.get(id)) ?? before
    await drafts.put({ key: id, of: key, ...toPlain(uniteFiles(before, own, there)) })
  })

function uniteFiles(before: DraftFiles, own: DraftFiles, there: DraftFiles): Required<DraftFiles> {
  const idsOf = ({ removed = [] }: DraftFiles) => removed.map((id) => ({ uid: `${id}`, id }))
  const files = unite(before.files, own.files, there.files).map((file) => {
    // One of them may have uploaded it.
    const other = there.files.find(({ uid }) => uid === file.uid)
    return file.id || !other ? file : other
  })
  return { files, removed: unite(idsOf(before), idsOf(own), idsOf(there)).map(({ id }) => id) }
}

/** Two lists that began as one, with what either side has put in, and without what either has taken out. */
function unite<Entry extends { uid?: string }>(before: Entry[], own: Entry[], there: Entry[]): Entry[] {
  const isIn = (list: Entry[], { uid }: Entry) => list.some((entry) => entry.uid === uid)
  return [
    ...own.filter((entry) => isIn(there, entry) || !isIn(before, entry)),
    ...there.filter((entry) => !isIn(own, entry) && !isIn(before, entry)),
  ]
}

/** The keys of the drafts that hold files: signing out would lose those too. */
export async function draftsWithFiles({ database }: DataContext): Promise<string[]> {
  const rows = await database.drafts.filter(({ files }) => files.length > 0).toArray()
  return rows.map((row) => row.of ?? row.key)
}

/** The draft became a memo, or its user gives it up. Where it becomes one, call it inside that change. */
export const endDraft = ({ database }: DataContext, { id }: Pick<DraftName, 'id'>): Promise<void> =>
  database.transaction('rw', database.drafts, async () => {
    const { drafts } = database
    const { storedIds = [] } = (await drafts.get(OVER)) ?? {}
    await drafts.delete(id)
    await drafts.put({ key: OVER, files: [], storedIds: [...storedIds, id].slice(-MOST_NAMED) })
  })
