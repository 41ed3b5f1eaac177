/** The same work with the bare platform: the least that it can cost. */
import { tagsIn } from '@common/memos/tagRule'

export const FLOOR_DATABASE = 'floor'

export type Exchange = Parameters<typeof fetch>

export const run = <Result>(request: IDBRequest<Result>): Promise<Result> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

export const openDatabase = (name: string): Promise<IDBDatabase> => run(indexedDB.open(name))

/** Makes a second database with the tables and indexes of the client's. */
export async function copySchema(): Promise<void> {
  const source = await openDatabase('kovra')
  const stores = source.transaction([...source.objectStoreNames])
  const tables = [...source.objectStoreNames].map((name) => {
    const store = stores.objectStore(name)
    const { keyPath, autoIncrement } = store
    return { name, keyPath, autoIncrement, indexes: [...store.indexNames].map((index) => store.index(index)) }
  })
  const request = indexedDB.open(FLOOR_DATABASE, 1)
  request.onupgradeneeded = () => {
    for (const { name, keyPath, autoIncrement, indexes } of tables) {
      const table = request.result.createObjectStore(name, { keyPath, autoIncrement })
      for (const { name: index, keyPath: path, unique, multiEntry } of indexes)
        table.createIndex(index, path, { unique, multiEntry })
    }
  }
  ;(await run(request)).close()
  source.close()
}

interface ServiceMemo {
  content: string
  created_at: string
  updated_at: string
}

/** Fetches pages of memos once more, and stores each. */
export async function writePages(pages: readonly Exchange[]): Promise<void> {
  const database = await openDatabase(FLOOR_DATABASE)
  const secondsOf = (text: string) => Date.parse(text.replace(' ', 'T')) / 1000
  for (const [address, options] of pages) {
    const { data } = (await (await fetch(address, options)).json()) as { data: ServiceMemo[] }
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
