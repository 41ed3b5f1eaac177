/** The same work with the bare platform: the least that it can cost. */
import { tagsIn } from '@common/memos/tagRule'

export type Exchange = Parameters<typeof fetch>

export const run = <Result>(request: IDBRequest<Result>): Promise<Result> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

export const openDatabase = (name: string): Promise<IDBDatabase> => run(indexedDB.open(name))

/** Reads the tables and indexes of the client's database and answers what makes the same in an empty one. */
export async function readSchema(): Promise<(database: IDBDatabase) => void> {
  const source = await openDatabase('kovra')
  const names = [...source.objectStoreNames]
  const transaction = source.transaction(names)
  const tables = names.map((name) => {
    const store = transaction.objectStore(name)
    const { keyPath, autoIncrement } = store
    return {
      name,
      options: { keyPath, autoIncrement },
      indexes: [...store.indexNames].map((index) => store.index(index)),
    }
  })
  source.close()
  return (database) => {
    for (const { name, options, indexes } of tables) {
      const table = database.createObjectStore(name, options)
      for (const { name: index, keyPath, unique, multiEntry } of indexes)
        table.createIndex(index, keyPath, { unique, multiEntry })
    }
  }
}

interface ServiceMemo {
  content: string
  created_at: string
  updated_at: string
}

/** Makes a database, sends the requests of a first pull once more, and stores the memos of each page. */
export async function pullBare(
  createTables: (database: IDBDatabase) => void,
  requests: readonly Exchange[],
): Promise<void> {
  const opening = indexedDB.open('floor', 1)
  opening.onupgradeneeded = () => createTables(opening.result)
  const database = await run(opening)
  const secondsOf = (text: string) => Date.parse(text.replace(' ', 'T')) / 1000
  for (const [address, options] of requests) {
    const { data } = (await (await fetch(address, options)).json()) as { data: ServiceMemo[] }
    if (!String(address).includes('/memo/updated/') || !data.length) continue
    const transaction = database.transaction('memos', 'readwrite')
    const store = transaction.objectStore('memos')
    for (const memo of data) {
      const updated = secondsOf(memo.updated_at)
      store.put({
        ...memo,
        tags: tagsIn(memo.content),
        created_at_long: secondsOf(memo.created_at),
        updated_at_long: updated,
        local_updated_at_long: updated,
        deleted_at_long: 0,
      })
    }
    await new Promise((resolve) => (transaction.oncomplete = resolve))
  }
  database.close()
}
