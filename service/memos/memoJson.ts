import { PLAIN_FIELDS } from '@common/memos/plainFields'
import { tagsIn } from '@common/memos/tagRule'
import type { ServiceMemo } from '@common/service/records'
import type { Backend } from '../backend'
import { FILE_JSON } from '../files/files'

const clockText = (column: string) => `datetime(${column} + ?1, 'unixepoch')`

/**
 * A memo as clients know it, as JSON. The database writes it, because a client that pulls 100,000 memos would
 * otherwise wait for texts that go from there into objects and back. `?1` is the device's offset in seconds.
 */
const MEMO_JSON = `json_object(
  'slug', slug, 'content', content, 'created_as', created_as,
  'created_at', ${clockText('created_at')}, 'updated_at', ${clockText('updated_at')},
  'deleted_at', iif(deleted_at = 0, NULL, ${clockText('deleted_at')}),
  ${PLAIN_FIELDS.map((field) => `'${field}', ${field}`).join()}, 'pin', pin, 'file_ids', json(memos.files),
  'files', json(iif(memos.files = '[]', '[]', (
    SELECT json_group_array(json(${FILE_JSON}) ORDER BY listed.key)
    FROM json_each(memos.files) AS listed JOIN files ON files.id = listed.value))))`

/**
 * The memos of a query as the text of a JSON list. The condition goes on with order and limit; its values follow
 * as `?2`, `?3` and so on.
 */
export function memoListJson(
  { database }: Backend,
  utcOffset: number,
  condition: string,
  values: readonly (number | string)[],
): Uint8Array {
  const row = database.get<{ list: Uint8Array }>(
    `SELECT CAST('[' || coalesce(group_concat(memo, ','), '') || ']' AS BLOB) AS list
     FROM (SELECT ${MEMO_JSON} AS memo FROM memos ${condition})`,
    [utcOffset * 60, ...values],
  )
  return row!.list
}

export function listMemos(...query: Parameters<typeof memoListJson>): ServiceMemo[] {
  return JSON.parse(Buffer.from(memoListJson(...query)).toString()) as ServiceMemo[]
}

/** One memo with its tags and the memos at the other ends of its links, or null when there is none. */
export function fullMemo(
  backend: Backend,
  account: number,
  slug: string,
  utcOffset: number,
): ServiceMemo | null {
  const [memo] = listMemos(backend, utcOffset, 'WHERE account = ?2 AND slug = ?3 AND is_purged = 0', [
    account,
    slug,
  ])
  if (!memo) return null
  const linked = `WHERE account = ?2 AND slug IN (
      SELECT target FROM memo_links WHERE source = (SELECT id FROM memos WHERE account = ?2 AND slug = ?3)
    ) AND is_purged = 0 ORDER BY created_at, slug`
  const backlinked = `WHERE account = ?2 AND deleted_at = 0
    AND id IN (SELECT source FROM memo_links WHERE target = ?3) ORDER BY created_at, slug`
  return {
    ...memo,
    tags: tagsIn(memo.content),
    linked_memos: listMemos(backend, utcOffset, linked, [account, slug]),
    backlinked_memos: listMemos(backend, utcOffset, backlinked, [account, slug]),
  }
}
