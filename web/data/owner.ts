/**
 * The database belongs to one user. When another signs in, what the first has not synced yet is set aside
 * under their name and comes back when they do. Everything else is the service's too and simply goes.
 *
 * All windows share the database, so all go by the user record that they share as well.
 */
import { isNumber, isRecord } from '@common/checks'
import type { User } from '@common/service/answer'
import type { DataContext } from './context'
import type { LocalDatabase } from './database'
import { storeMemos } from './memos/storeMemos'
import { isLocalSlug } from './records'
import { unusedPickedFiles } from './files/pickedFiles'
import { forgetUploadSignature } from './files/uploadFile'
import { rowsWith } from './rowsWith'
import { clearVideos } from './videos/keptVideos'

const OWNER = 'owner'

/**
 * Rows of several users lie in these; all other tables go with their owner. Videos and picked files stay where they are
 * while work is set aside.
 */
const SHARED_TABLES = ['setAside', 'videoUploadSessions', 'videoFiles', 'pickedFiles']

type Owned = Pick<DataContext, 'services' | 'database'>

/** The signed-in user as all windows know them. */
export function getUser({ services }: Pick<DataContext, 'services'>): User | null {
  const { storage, log } = services.environment
  try {
    const user: unknown = JSON.parse(storage.getItem('me') ?? 'null')
    return isRecord(user) ? (user as User) : null
  } catch (error) {
    log.error('Error parsing user data:', error)
    return null
  }
}

/** Whose database it is: null after its owner signed out, undefined where nobody has signed in yet. */
export const ownerOf = async ({ notes }: LocalDatabase): Promise<unknown> => (await notes.get(OWNER))?.value

class NobodySignedIn extends Error {
  override name = 'NobodySignedIn'
  override message = 'Nobody is signed in'
}

/**
 * A window that is still open after its user signed out has nobody to write for: what it stored would be gone when
 * the next user signs in. Refused, the text stays with whoever wrote it. Call it inside `changeMemos`.
 */
export async function requireOwner(database: LocalDatabase): Promise<void> {
  if ((await ownerOf(database)) === null) throw new NobodySignedIn()
}

/** Makes the database that of the signed-in user. Without one it stays as it is. */
export async function ensureOwner(context: Owned): Promise<void> {
  const { database } = context
  const user = getUser(context)
  if (!isNumber(user?.id)) return
  const { id } = user
  if ((await ownerOf(database)) === id) return
  await database.transaction('rw', database.tables, async () => {
    // Another window may have done it meanwhile.
    const owner = await ownerOf(database)
    if (owner === id) return
    if (owner !== undefined) await putAway(database)
    await bringBack(context, id)
    await database.notes.put({ key: OWNER, value: id })
  })
  forgetUploadSignature(context.services.environment)
}

/** Empties the database of its owner, who signs out and has agreed to lose what is not synced. */
export async function clearDB({ database }: DataContext): Promise<void> {
  await database.transaction('rw', database.tables, async () => {
    // Only what others have not synced stays.
    await clearOwnTables(database)
    await clearVideos(database)
    // What the page still writes while it closes is nobody's, and goes when the next user signs in.
    await database.notes.put({ key: OWNER, value: null })
  })
}

async function putAway(database: LocalDatabase): Promise<void> {
  const owner = await ownerOf(database)
  if (isNumber(owner)) {
    const tables = await unsyncedRows(database)
    if (Object.values(tables).some((rows) => rows.length > 0)) await database.setAside.put({ owner, tables })
  }
  await clearOwnTables(database)
}

async function clearOwnTables(database: LocalDatabase): Promise<void> {
  // The counts follow the memos by themselves.
  for (const table of database.tables)
    if (![...SHARED_TABLES, 'counts'].includes(table.name)) await table.clear()
  const unused = await unusedPickedFiles(database, await database.setAside.toArray())
  await database.pickedFiles.bulkDelete(unused)
}

/** What the service does not have yet. */
export async function unsyncedRows(database: LocalDatabase) {
  const memo_actions = await database.memo_actions.toArray()
  const tag_actions = await database.tag_actions.toArray()
  const memo_content_histories = await database.memo_content_histories.toArray()
  const slugs = [...memo_actions, ...memo_content_histories].map(({ slug }) => slug)
  const local = await database.memos.where('slug').startsWith('local_').toArray()
  const memos = [
    ...(await rowsWith(
      database.memos,
      'slug',
      slugs.filter((slug) => !isLocalSlug(slug)),
    )),
    ...local,
  ]
  const names = tag_actions.flatMap(({ name, rename = name }) => [name, rename])
  const tagInfos = await rowsWith(database.tagInfos, 'name', names)
  const drafts = await database.drafts.filter(({ files }) => files.length > 0).toArray()
  const history = await database.history.toArray()
  return { memos, memo_actions, tag_actions, memo_content_histories, tagInfos, drafts, history }
}

async function bringBack(context: Owned, owner: number): Promise<void> {
  const { database } = context
  const work = await database.setAside.get(owner)
  if (!work) return
  const { memos, memo_actions, tag_actions, memo_content_histories, tagInfos } = work.tables
  await storeMemos(context, withoutKeys(memos))
  await database.memo_actions.bulkAdd(withoutKeys(memo_actions))
  await database.tag_actions.bulkAdd(withoutKeys(tag_actions))
  await database.memo_content_histories.bulkAdd(withoutKeys(memo_content_histories))
  await database.tagInfos.bulkPut(tagInfos)
  await database.drafts.bulkPut(work.tables.drafts ?? [])
  await database.history.bulkAdd(withoutKeys(work.tables.history ?? []))
  await database.setAside.delete(owner)
}

/** The tables give new keys. Only a tag keeps its own, which the service may know. */
const withoutKeys = <Row extends { id?: number }>(rows: readonly Row[]): Row[] =>
  rows.map((row) => ({ ...row, id: undefined }))
