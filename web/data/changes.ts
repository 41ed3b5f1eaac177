/**
 * Tells of every write to the local database once it is committed, whoever wrote: this window or
 * another one. Caches and the search index follow it, so no write can be forgotten.
 */
import type { DBCore, DBCoreMutateRequest, DBCoreMutateResponse, Middleware } from 'dexie'

export interface DataChange {
  tables: ReadonlySet<string>
  /** Local keys (`id`) of the memos written or deleted; "all" when they cannot be named one by one. */
  memos: ReadonlySet<number> | 'all'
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

/** Collects what each transaction writes and announces it when the transaction is complete. */
export function watchWrites(announce: ChangeListener): Middleware<DBCore> {
  const open = new WeakMap<object, { tables: Set<string>; memos: Set<number> | 'all' }>()

  function record(table: string, request: DBCoreMutateRequest, response: DBCoreMutateResponse) {
    // A transaction of the database core is the platform's own.
    const transaction = request.trans as unknown as IDBTransaction
    let change = open.get(transaction)
    if (!change) {
      const started = { tables: new Set<string>(), memos: new Set<number>() as Set<number> | 'all' }
      open.set(transaction, started)
      transaction.addEventListener('complete', () => announce({ ...started, isRemote: false }))
      change = started
    }
    change.tables.add(table)
    if (table !== 'memos' || change.memos === 'all') return
    if (request.type === 'deleteRange') change.memos = 'all'
    else for (const key of request.type === 'delete' ? request.keys : response.results!) change.memos.add(key)
  }

  return {
    stack: 'dbcore',
    name: 'watchWrites',
    // Below the counting of memos, which writes too.
    level: -3,
    create: (core) => ({
      ...core,
      table(name) {
        const table = core.table(name)
        return {
          ...table,
          async mutate(request) {
            const response = await table.mutate(request)
            record(name, request, response)
            return response
          },
        }
      },
    }),
  }
}
