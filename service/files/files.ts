import type { ServiceFile } from '@common/service/records'
import type { Backend } from '../backend'
import { freshId } from '../storage/freshId'
import { SMALL, type StoredObject } from './objects'

/** A file as clients know it, as JSON. Needs `fileAddress` in the database. */
export const FILE_JSON = `json_patch(json_object(
  'id', files.id, 'name', files.name, 'url', file_address(files.path),
  'thumbnail_url', CASE WHEN files.cover IS NOT NULL THEN file_address(files.cover) WHEN files.type = 'image'
    THEN file_address(files.path || '${SMALL}') WHEN files.type = 'video' THEN '' ELSE file_address(files.path) END,
  'path', files.path, 'type', files.type, 'size', files.size, 'seconds', files.seconds),
  json_object('content', files.content))`

/** Every account has a folder of its own in the object store. */
export const folderOf = (account: number) => `account-${account}`

/** What clients tell attachments apart by. */
function kindOf(mimeType: string): string {
  const kind = mimeType.split('/', 1)[0]!
  return ['image', 'audio', 'video'].includes(kind) ? kind : 'file'
}

/** Gives a stored object to an account as a file, and answers its id. */
export function addFile(
  backend: Backend,
  account: number,
  name: string,
  object: Pick<StoredObject, 'path' | 'type' | 'size'>,
  isFilmOfPhoto = false,
): number {
  const id = freshId(backend, 'files')
  backend.database.run('INSERT INTO files (id, account, name, path, type, size) VALUES (?, ?, ?, ?, ?, ?)', [
    id,
    account,
    name,
    object.path,
    isFilmOfPhoto ? 'live_photo' : kindOf(object.type),
    object.size,
  ])
  return id
}

/** The files with these ids, in this order. Unknown ones are left out. */
export function listFiles({ database }: Backend, account: number, ids: readonly number[]): ServiceFile[] {
  const { list } = database.get<{ list: string }>(
    `SELECT json_group_array(json(${FILE_JSON}) ORDER BY wanted.key) AS list
     FROM json_each(?) AS wanted JOIN files ON files.id = wanted.value WHERE files.account = ?`,
    [JSON.stringify(ids), account],
  )!
  return JSON.parse(list) as ServiceFile[]
}
