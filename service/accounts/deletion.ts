import type { Backend } from '../backend'
import { folderOf } from '../files/files'
import { deleteFolder } from '../files/objects'
import { type Account, findAccount, retireAccountId } from './accounts'
import { forgetAddress, wishedAddresses } from './mailCodes'

const WORD_INDEXES = "SELECT name FROM sqlite_schema WHERE sql LIKE 'CREATE VIRTUAL TABLE % USING fts5 (%'"

/**
 * Erases an account. Nothing here names a subject's table: each leads to `accounts` by foreign keys that cascade,
 * and `deletion.test.ts` fails for one that doesn't.
 */
export function deleteAccount(backend: Backend, { id, email }: Account): void {
  const { database } = backend
  const running = database.all<{ id: number }>(
    "SELECT id FROM jobs WHERE account = ? AND status = 'running'",
    id,
  )
  for (const job of running) backend.jobs.remove(job.id)
  const addresses = [email, ...wishedAddresses(backend, id).filter((wished) => !findAccount(backend, wished))]
  database.write(() => {
    deleteFolder(backend, folderOf(id))
    retireAccountId(backend, id)
    database.run('DELETE FROM accounts WHERE id = ?', id)
    // A word index only notes that a text is gone, and keeps its words until it is merged.
    for (const { name } of database.all<{ name: string }>(WORD_INDEXES))
      database.execute(`INSERT INTO "${name}" ("${name}") VALUES ('optimize')`)
  })
  for (const address of addresses) forgetAddress(backend, address)
  // The log beside the file still holds the rows as they were.
  database.execute('PRAGMA wal_checkpoint(TRUNCATE)')
}
