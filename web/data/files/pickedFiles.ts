/**
 * Pictures and recordings that are not uploaded yet belong to rows that are read and written back all the time: those
 * of their memo, of a draft, of work that is set aside. With the contents in them, each step would take as long as all
 * the pictures. So every content lies in `pickedFiles`, in a row of its own that is never written again, and the other
 * rows say where. Whoever reads them gets a File.
 *
 * A content is stored in the transaction of the row that needs it, and each transaction over such rows covers
 * `pickedFiles` too: so no row ever names a content that is not there. A transaction of its own would never begin: the
 * client's web view lets only one write at a time, and that is the one that waits.
 */
import type { DBCore, DBCoreCursor, DBCoreTable, DBCoreTransaction, Middleware, Table } from 'dexie'
import { passSmallPicture } from '@web/services'

const TABLES = ['memos', 'files', 'drafts', 'setAside']

const CONTENTS = 'pickedFiles'

export interface PickedFileRow {
  id: string
  content: Blob
}

/** What a row holds in the place of a file. */
interface Reference {
  keptAs: string
  name: string
  type: string
}

/** Older versions kept the content in each row, and before that the Blob itself. */
interface FileInRow {
  bytes: ArrayBuffer
  name: string
  type: string
}

type StoredFile = Reference | FileInRow | Blob

interface Row {
  file?: StoredFile
  files?: Row[]
  tables?: Record<string, Row[]>
}

/** Where the contents of the files lie that were read or written here. They may have been removed since. */
const placeOf = new WeakMap<Blob, string>()

/** The files that were read here, so that one picture is one File for as long as anybody shows it. */
const openFiles = new Map<string, WeakRef<Blob>>()

/** The files that were stored here, as long as a view has them. The disk may lose what they were picked from: never read one. */
const storedFiles = new Map<string, WeakRef<Blob>>()

/** The row with each of its files changed. One without files is answered as it is. */
function withFiles(row: Row, change: (file: StoredFile) => StoredFile | undefined): Row {
  const inAll = (rows: Row[]) => rows.map((inner) => withFiles(inner, change))
  if (row?.file) return { ...row, file: change(row.file) }
  if (row?.files?.some((attachment) => attachment?.file)) return { ...row, files: inAll(row.files) }
  if (!row?.tables) return row
  return {
    ...row,
    tables: Object.fromEntries(Object.entries(row.tables).map(([name, rows]) => [name, inAll(rows)])),
  }
}

function filesIn(rows: readonly Row[]): Set<StoredFile> {
  const files = new Set<StoredFile>()
  for (const row of rows)
    withFiles(row, (file) => {
      files.add(file)
      return file
    })
  return files
}

/** The keys of the contents that none of these rows needs. */
export async function unusedPickedFiles(
  { pickedFiles }: { pickedFiles: Table<PickedFileRow, string> },
  rows: readonly object[],
): Promise<string[]> {
  const used = new Set([...filesIn(rows)].map((file) => placeOf.get(file as Blob)))
  return (await pickedFiles.toCollection().primaryKeys()).filter((id) => !used.has(id))
}

const fileOf = (content: BlobPart, { name, type }: Omit<Reference, 'keptAs'>): Blob =>
  name ? new File([content], name, { type }) : new Blob([content], { type })

/** Missing while a database of an older version is upgraded. */
const contentsIn = (core: DBCore): DBCoreTable => core.table(CONTENTS)

/** Hands over the rows with their files: at once where nothing has to be looked up, as for most rows. */
function read<Answer>(
  core: DBCore,
  trans: DBCoreTransaction,
  rows: Row[],
  then: (rows: Row[]) => Answer,
): Answer | PromiseLike<Answer> {
  const stored = filesIn(rows)
  if (!stored.size) return then(rows)
  const references = [...stored].filter((file): file is Reference => 'keptAs' in file)
  const files = new Map(references.map(({ keptAs }) => [keptAs, openFiles.get(keptAs)?.deref()]))
  const asRead = (file: StoredFile) => {
    if (!('keptAs' in file)) return file instanceof Blob ? file : fileOf(file.bytes, file)
    // Missing only where the disk has lost it.
    const content = files.get(file.keptAs)
    if (content) placeOf.set(content, file.keptAs)
    return content
  }
  const answer = () => then(rows.map((row) => withFiles(row, asRead)))
  const unknown = references.filter(({ keptAs }) => !files.get(keptAs))
  if (!unknown.length) return answer()
  const keys = unknown.map(({ keptAs }) => keptAs)
  return contentsIn(core)
    .getMany({ trans, keys })
    .then((found: (PickedFileRow | undefined)[]) => {
      unknown.forEach((reference, index) => {
        const { keptAs } = reference
        const row = found[index]
        if (!row || files.get(keptAs)) return
        const file = fileOf(row.content, reference)
        passSmallPicture(storedFiles.get(keptAs)?.deref(), file)
        openFiles.set(keptAs, new WeakRef(file))
        files.set(keptAs, file)
      })
      return answer()
    })
}

/** Every key, in the words of the database core. */
const EVERYTHING = { type: 3, lower: undefined, upper: undefined }

/** Stores the contents that are not there yet, and answers the rows as they are stored. */
async function keepContents(
  core: DBCore,
  trans: DBCoreTransaction,
  rows: readonly Row[],
): Promise<readonly Row[]> {
  const files = [...filesIn(rows)].filter((file) => file instanceof Blob)
  if (!files.length) return rows
  const contents = contentsIn(core)
  const query = { index: contents.schema.primaryKey, range: EVERYTHING }
  const stored = new Set((await contents.query({ trans, values: false, query })).result)
  const references = new Map<StoredFile, Reference>()
  for (const file of files) {
    let keptAs = placeOf.get(file)
    if (!keptAs || !stored.has(keptAs)) {
      keptAs = crypto.randomUUID()
      const row: PickedFileRow = { id: keptAs, content: file }
      const { numFailures, failures } = await contents.mutate({ type: 'add', trans, values: [row] })
      if (numFailures) throw failures[0]!
      placeOf.set(file, keptAs)
      storedFiles.set(keptAs, new WeakRef(file))
    }
    references.set(file, { keptAs, name: (file as File).name ?? '', type: file.type })
  }
  return rows.map((row) => withFiles(row, (file) => references.get(file) ?? file))
}

/** A cursor that goes to each row once its files are there. */
function readingCursor(core: DBCore, cursor: DBCoreCursor): DBCoreCursor {
  let value: Row
  const start = (visit: () => void) =>
    cursor.start(() => {
      const visited = read(core, cursor.trans, [cursor.value], ([row]) => {
        value = row!
        visit()
      })
      visited?.then(undefined, (error) => cursor.fail(error))
    })
  return new Proxy(cursor, {
    get(_, name) {
      if (name === 'value') return value
      if (name === 'start') return start
      const member = cursor[name as keyof DBCoreCursor]
      return typeof member === 'function' ? member.bind(cursor) : member
    },
  })
}

const referringTable = (core: DBCore, table: DBCoreTable): DBCoreTable => ({
  ...table,
  get: (request) => table.get(request).then((row) => read(core, request.trans, [row], ([answer]) => answer)),
  getMany: (request) =>
    table.getMany(request).then((rows) => read(core, request.trans, rows, (answer) => answer)),
  query: (request) =>
    table
      .query(request)
      .then((found) =>
        request.values ? read(core, request.trans, found.result, (result) => ({ result })) : found,
      ),
  openCursor: (request) =>
    table
      .openCursor(request)
      .then((cursor) => (cursor && request.values ? readingCursor(core, cursor) : cursor)),
  async mutate(request) {
    if (request.type !== 'add' && request.type !== 'put') return table.mutate(request)
    return table.mutate({ ...request, values: await keepContents(core, request.trans, request.values) })
  },
})

export const keepPickedFiles = (): Middleware<DBCore> => ({
  stack: 'dbcore',
  name: 'keepPickedFiles',
  // Below all other layers: they see files, as everybody does.
  level: -4,
  create: (core) => ({
    ...core,
    transaction: (tables, mode, options) =>
      core.transaction(
        tables.some((name) => TABLES.includes(name)) ? [...new Set([...tables, CONTENTS])] : tables,
        mode,
        options,
      ),
    table: (name) => (TABLES.includes(name) ? referringTable(core, core.table(name)) : core.table(name)),
  }),
})
