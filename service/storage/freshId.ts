import type { Backend } from '../backend'

/**
 * An id for a new row. Clients remember files and tags by their ids, also when an older backup of the data is put back:
 * the next ones must not get the ids of those that only the clients still know. So ids grow with the clock.
 */
export function freshId({ database, clock }: Backend, table: 'files' | 'tags'): number {
  const { newest } = database.get<{ newest: number | null }>(`SELECT max(id) AS newest FROM ${table}`)!
  return Math.max(clock.now(), (newest ?? 0) + 1)
}
