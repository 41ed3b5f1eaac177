import type { LocalDatabase } from './database'
import { SCHEMA_VERSION } from './schema'

/** The database was written by a newer version of the client, whose records this one may not understand. */
export class NewerDatabase extends Error {
  override name = 'NewerDatabase'
  override message = 'The local database belongs to a newer version of this page'
}

/**
 * Calls back when WebKit's process for databases has died. It comes back, but a page that was open can't reach it any
 * more, whatever it tries: only a page that is loaded anew can.
 */
export function tellWhenLost(indexedDB: IDBFactory, onLost: () => void): IDBFactory {
  const watched: IDBFactory = {
    open(name, version) {
      const request = indexedDB.open(name, version)
      request.addEventListener('error', () => {
        if (request.error?.message.includes('Connection to Indexed Database server lost')) onLost()
      })
      request.addEventListener('success', () =>
        // Never by the page itself. Opening it once more tells what has happened.
        request.result.addEventListener('close', () => void storedVersion(watched, name).catch(() => 0)),
      )
      return request
    },
    deleteDatabase: (name) => indexedDB.deleteDatabase(name),
    databases: () => indexedDB.databases(),
    cmp: (first, second) => indexedDB.cmp(first, second),
  }
  return watched
}

/**
 * Opens the database. The library would take a newer one for one that lacks tables, and change it, so we look
 * first.
 */
export async function openDatabase(
  database: LocalDatabase,
  { indexedDB }: { indexedDB: IDBFactory },
): Promise<void> {
  if (database.isOpen()) return
  // The library counts tenths of versions, the platform whole ones.
  if ((await storedVersion(indexedDB, database.name)) > SCHEMA_VERSION * 10) throw new NewerDatabase()
  await database.open()
}

/**
 * Set in a window's session storage while loading the page again has not helped against a newer database. It goes
 * when the database opens.
 */
export const DATABASE_RELOAD_KEY = 'kovra_idb_version_reload'

/** 0 when there is no database yet. */
function storedVersion(indexedDB: IDBFactory, name: string): Promise<number> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open(name)
    // Without a database this would make an empty one.
    request.onupgradeneeded = () => {
      request.transaction!.abort()
      resolve(0)
    }
    request.onsuccess = () => {
      const { version } = request.result
      request.result.close()
      resolve(version)
    }
    request.onerror = () => reject(request.error ?? new Error('The database cannot be opened'))
  })
}
