/**
 * Attachments have signed addresses that expire. Before memos are shown or exported, the expired ones are
 * replaced by fresh ones, here and in the database, and so are those without a small picture.
 */
import { batchesOf } from '@common/batches'
import { todayLong } from '@common/dates'
import type { DataContext } from '../context'
import type { FileId, MemoFile, MemoRecord } from '../records'
import { filesFromService } from '../sync/serverRecords'
import { isRemoteId } from './fileLists'
import { rowsWith } from '../rowsWith'

/** Addresses that expire up to this second (2026-10-26) are signed with a key that is no longer valid. */
const LAST_VOID_EXPIRY = 1793002773

const MOST_IDS_AT_ONCE = 200

/** A value in an address's query as it stands there, not decoded; undefined when it has none. */
function getQueryVariable(address: string, name: string): string | undefined {
  const start = address.indexOf('?')
  if (start < 0) return undefined
  for (const pair of address.slice(start + 1).split('&')) {
    const [key, value] = pair.split('=')
    if (key === name) return value
  }
  return undefined
}

/** Whether the address of a file has expired, at a moment in epoch milliseconds. */
export function isFileExpire({ url }: Pick<MemoFile, 'url'>, now: number): boolean {
  const expires = Number((url && getQueryVariable(url, 'Expires')) || Infinity)
  return expires < todayLong(now) || expires <= LAST_VOID_EXPIRY
}

/** Whether lists would have to draw the picture itself: the service has not always made small ones. */
const lacksSmallPicture = ({ type, url, thumbnail_url }: MemoFile) =>
  type === 'image' && !!url && url === thumbnail_url

/** The service's records of these files; those that it does not know, or can't tell, are left out. */
export async function refreshFiles(
  { services }: DataContext,
  files: readonly Pick<MemoFile, 'id'>[],
): Promise<MemoFile[]> {
  const answer = await services.ApiClient.get('/file/', { ids: files.map(({ id }) => id) }, { silent: true })
  return answer.kind === 'done' ? filesFromService(answer.data) : []
}

/**
 * Replaces expired addresses in the given memos, and in the memos and files that are stored. Failures leave
 * the old addresses. Answers whether any is new.
 */
export async function refreshExpiredFiles(
  context: DataContext,
  memos: readonly MemoRecord[],
): Promise<boolean> {
  const now = context.services.environment.clock.now()
  const expired = new Map<FileId, MemoFile>()
  for (const file of memos.flatMap(({ files }) => files ?? []))
    if (isRemoteId(file.id) && (isFileExpire(file, now) || lacksSmallPicture(file)))
      expired.set(file.id, file)

  const fresh = new Map<FileId, MemoFile>()
  const waiting = [...expired.values()]
  for (const some of batchesOf(waiting, MOST_IDS_AT_ONCE))
    for (const file of await refreshFiles(context, some))
      // Where there is none, nobody asks for it again.
      fresh.set(file.id, lacksSmallPicture(file) ? { ...file, thumbnail_url: '' } : file)
  if (!fresh.size) return false
  for (const memo of memos) memo.files = withFresh(memo.files, fresh)
  await storeFresh(context, memos, fresh)
  return true
}

const withFresh = (files: MemoFile[] | undefined, fresh: ReadonlyMap<FileId, MemoFile>) =>
  files?.map((file) => (fresh.has(file.id) ? { ...file, ...fresh.get(file.id) } : file))

/** Changes only the addresses: by now the user may have written on. */
async function storeFresh(
  { database }: DataContext,
  memos: readonly MemoRecord[],
  fresh: ReadonlyMap<FileId, MemoFile>,
): Promise<void> {
  const slugs = memos.filter(({ files }) => files?.some(({ id }) => fresh.has(id))).map(({ slug }) => slug)
  await database.transaction('rw', database.memos, database.files, async () => {
    const stored = await rowsWith(database.memos, 'slug', slugs)
    await database.memos.bulkPut(stored.map((memo) => ({ ...memo, files: withFresh(memo.files, fresh) })))
    await database.files.bulkUpdate([...fresh.values()].map(({ id, ...changes }) => ({ key: id, changes })))
  })
}
