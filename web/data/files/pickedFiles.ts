/**
 * Pictures that are not uploaded yet lie in the rows of their memo or draft, and those rows are read and written back
 * all the time. The client's web view can't do that with a Blob: one that came from the database points to a file that
 * is deleted when its row is replaced. The next write of the row then fails, out of turn, and its transaction never
 * ends.
 *
 * So such rows hold bytes, and whoever reads them gets a File again. Videos are too large for that: keep one in a row
 * of its own that is written once.
 */
import { Dexie, type DBCore, type DBCoreCursor, type DBCoreTable, type Middleware } from 'dexie'

const TABLES = ['memos', 'files', 'drafts', 'setAside']

interface StoredFile {
  bytes: ArrayBuffer
  name: string
  type: string
}

/** The bytes of the files that were read or written here, so that each is read once. */
const known = new WeakMap<Blob, StoredFile>()

interface Row {
  file?: Blob | StoredFile
  files?: Row[]
  tables?: Record<string, Row[]>
}

/** The row with each of its files changed. One without files is answered as it is. */
function withFiles(row: Row, change: (file: Blob | StoredFile) => Blob | StoredFile): Row {
  const inAll = (rows: Row[]) => rows.map((inner) => withFiles(inner, change))
  if (row?.file) return { ...row, file: change(row.file) }
  if (row?.files?.some((attachment) => attachment?.file)) return { ...row, files: inAll(row.files) }
  if (!row?.tables) return row
  return {
    ...row,
    tables: Object.fromEntries(Object.entries(row.tables).map(([name, rows]) => [name, inAll(rows)])),
  }
}

function toFile(stored: Blob | StoredFile): Blob {
  // Older versions stored the Blob itself.
  if ('size' in stored) return stored
  const { bytes, name, type } = stored
  const file = name ? new File([bytes], name, { type }) : new Blob([bytes], { type })
  known.set(file, stored)
  return file
}

const asRead = (row: Row) => withFiles(row, toFile)
const asStored = (row: Row) => withFiles(row, (file) => known.get(file as Blob) ?? file)

function unreadFiles(rows: readonly Row[]): Blob[] {
  const unread = new Set<Blob>()
  for (const row of rows)
    withFiles(row, (file) => {
      if ('size' in file && !known.has(file) && !file.type.startsWith('video/')) unread.add(file)
      return file
    })
  return [...unread]
}

const readBytes = async (file: Blob) =>
  known.set(file, { bytes: await file.arrayBuffer(), name: (file as File).name ?? '', type: file.type })

/** A transaction ends when it has nothing to do, so it is kept busy until the work is done. */
function afterWork<Result>(store: IDBObjectStore, work: Promise<unknown>, then: () => Promise<Result>) {
  return new Dexie.Promise<Result>((resolve, reject) => {
    let next = ask
    work.then(
      () => (next = () => resolve(then())),
      (error) => (next = () => reject(error)),
    )
    function ask() {
      const request = store.count(-Infinity)
      request.onsuccess = () => next()
      request.onerror = () => reject(request.error)
    }
    ask()
  })
}

const readingCursor = (cursor: DBCoreCursor): DBCoreCursor =>
  new Proxy(cursor, {
    get(_, name) {
      const member = cursor[name as keyof DBCoreCursor]
      if (name === 'value') return asRead(member)
      return typeof member === 'function' ? member.bind(cursor) : member
    },
  })

const keepingBytes = (table: DBCoreTable): DBCoreTable => ({
  ...table,
  get: (request) => table.get(request).then(asRead),
  getMany: (request) => table.getMany(request).then((rows) => rows.map(asRead)),
  query: (request) =>
    table.query(request).then((found) => (request.values ? { result: found.result.map(asRead) } : found)),
  openCursor: (request) =>
    table.openCursor(request).then((cursor) => (cursor && request.values ? readingCursor(cursor) : cursor)),
  mutate(request) {
    if (request.type !== 'add' && request.type !== 'put') return table.mutate(request)
    const write = () => table.mutate({ ...request, values: request.values.map(asStored) })
    const unread = unreadFiles(request.values)
    if (!unread.length) return write()
    const store = (request.trans as unknown as IDBTransaction).objectStore(table.name)
    return afterWork(store, Promise.all(unread.map(readBytes)), write)
  },
})

export const keepPickedFiles = (): Middleware<DBCore> => ({
  stack: 'dbcore',
  name: 'keepPickedFiles',
  // Below all other layers: they see files, as everybody does.
  level: -4,
  create: (core) => ({
    ...core,
    table: (name) => (TABLES.includes(name) ? keepingBytes(core.table(name)) : core.table(name)),
  }),
})
