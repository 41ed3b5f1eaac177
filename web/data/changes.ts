/**
 * Tells of every write to the local database once it is committed, whoever wrote: this window or
 * another one. Caches and the search index follow it, so no write can be forgotten.
 */
import type { DBCore, DBCoreMutateRequest, DBCoreMutateResponse, DBCoreTransaction, Middleware } from 'dexie'

/** Local keys (`id`) of the rows written or deleted; "all" when they cannot be named one by one. */
export type ChangedRows = ReadonlySet<number> | 'all'

export interface DataChange {
  tables: ReadonlySet<string>
  memos: ChangedRows
  tags: ChangedRows
  /** Another window wrote. */
  isRemote: boolean
}

export type ChangeListener = (change: DataChange) => void

export interface ChangeFeed {
  /** Answers a function that ends the listening. */
  listen(listener: ChangeListener): () => void
  announce(change: DataChange): void
}

export function createChangeFeed(): ChangeFeed {
  const listeners = new Set<ChangeListener>()
  return {
    listen(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    announce(change) {
      for (const listener of [...listeners]) listener(change)
    },
  }
}

interface Writes {
  tables: Set<string>
  memos: Set<number> | 'all'
  tags: Set<number> | 'all'
}

/** Collects what each transaction writes and announces it when the transaction is complete. */
export function watchWrites(announce: ChangeListener): Middleware<DBCore> {
  const writes = new WeakMap<DBCoreTransaction, Writes>()

  function record(table: string, request: DBCoreMutateRequest, response: DBCoreMutateResponse) {
    const written = writes.get(request.trans)
    if (!written) return
    written.tables.add(table)
    if (table !== 'memos' && table !== 'tags') return
    const rows = written[table]
    if (rows === 'all') return
    if (request.type === 'deleteRange') written[table] = 'all'
    else for (const key of request.type === 'delete' ? request.keys : response.results!) rows.add(key)
  }

  return {
    stack: 'dbcore',
    name: 'watchWrites',
    // Below the counting of memos, which writes too.
    level: -3,
    create: (core) => ({
      ...core,
      transaction(tables, mode, options) {
        const transaction = core.transaction(tables, mode, options)
        if (mode === 'readonly') return transaction
        const written: Writes = { tables: new Set(), memos: new Set(), tags: new Set() }
        writes.set(transaction, written)
        // Listening from the start makes this the first to hear: by the time that whoever wrote goes on,
        // all caches know. A transaction of the database core is the platform's own.
        const platformTransaction = transaction as unknown as IDBTransaction
        platformTransaction.addEventListener('complete', () => {
          if (written.tables.size) announce({ ...written, isRemote: false })
        })
        return transaction
      },
      table(name) {
        const table = core.table(name)
        return {
          ...table,
          // No `await` here: behind one, the library loses sight of the transaction it is in.
          mutate: (request) =>
            table.mutate(request).then((response) => {
              record(name, request, response)
              return response
            }),
        }
      },
    }),
  }
}
