import type { ServiceFile } from '@common/service/records'
import type { Backend } from '../backend'

/** A file as clients know it, as JSON. Needs `fileAddress` in the database. */
export const FILE_JSON = `json_object(
  'id', files.id, 'name', files.name, 'url', file_address(files.path), 'thumbnail_url', file_address(files.path),
  'type', files.type, 'size', files.size, 'seconds', files.seconds)`

/** The files with these ids, in this order. Unknown ones are left out. */
export function listFiles({ database }: Backend, account: number, ids: readonly number[]): ServiceFile[] {
  const { list } = database.get<{ list: string }>(
    `SELECT json_group_array(json(${FILE_JSON}) ORDER BY wanted.key) AS list
     FROM json_each(?) AS wanted JOIN files ON files.id = wanted.value WHERE files.account = ?`,
    [JSON.stringify(ids), account],
  )!
  return JSON.parse(list) as ServiceFile[]
}
