/**
 * How many live memos there are: in all, of each kind, on each day, under each tag.
 *
 * A transaction that writes memos changes these counts by the difference it makes. It does so by itself,
 * because the counting stands between the tables and whoever writes: no write can forget it, none can
 * leave half of it behind, and no list or statistic ever has to look at all memos.
 */
import type {
  DBCore,
  DBCoreMutateRequest,
  DBCoreMutateResponse,
  DBCoreTable,
  DBCoreTransaction,
  Middleware,
} from 'dexie'
import type { MemoRecord, Tag } from '../records'
import { addUp, byMonth, emptyTotals, TOTALS, type CountRow } from './countRows'
import { MemoTally } from './memoTally'

/** Tables that a write of memos changes too. */
const COUNTED = ['counts', 'tags']

/** Makes the database count. */
export function countMemos(): Middleware<DBCore> {
  return {
    stack: 'dbcore',
    name: 'countMemos',
    // Above the announcing of writes, so that changed counts are announced like all else. Both stand below
    // the library's own layers (-1 and up), which lose their transaction behind an awaited step.
    level: -2,
    create: (core) => ({
      ...core,
      transaction: (tables, mode, options) =>
        core.transaction(
          mode === 'readwrite' && tables.includes('memos') ? [...new Set([...tables, ...COUNTED])] : tables,
          mode,
          options,
        ),
      table: (name) => (name === 'memos' ? countingTable(core, core.table(name)) : core.table(name)),
    }),
  }
}

/** Every key, in the words of the database core. */
const EVERYTHING = { type: 3, lower: undefined, upper: undefined }

function countingTable(core: DBCore, memos: DBCoreTable): DBCoreTable {
  const { primaryKey } = memos.schema
  // Writes that one transaction starts together count one after another: each reads what the last wrote.
  const queues = new WeakMap<DBCoreTransaction, Promise<unknown>>()

  /** The memos that a request replaces or deletes, by their keys. */
  async function readOld(request: DBCoreMutateRequest): Promise<Map<number, MemoRecord>> {
    const { trans } = request
    if (request.type === 'add') return new Map()
    if (request.type === 'deleteRange') {
      const query = { index: primaryKey, range: request.range }
      const { result } = await memos.query({ trans, values: true, query })
      return new Map(result.map((memo) => [memo.id, memo]))
    }
    const keys = request.type === 'delete' ? request.keys : request.values.map(primaryKey.extractKey!)
    const known = keys.filter((key) => key !== undefined)
    const stored = known.length ? await memos.getMany({ trans, keys: known }) : []
    return new Map(known.map((key, index) => [key, stored[index]]))
  }

  async function writeAndCount(request: DBCoreMutateRequest): Promise<DBCoreMutateResponse> {
    const { trans } = request
    if (request.type === 'deleteRange' && request.range.type === EVERYTHING.type) {
      const response = await memos.mutate(request)
      for (const name of COUNTED)
        await core.table(name).mutate({ type: 'deleteRange', trans, range: EVERYTHING })
      await core.table('counts').mutate({ type: 'put', trans, values: [emptyTotals()] })
      return response
    }
    const old = await readOld(request)
    const response = await memos.mutate(request)
    const tally = new MemoTally()
    if (request.type === 'add' || request.type === 'put')
      request.values.forEach((memo: MemoRecord, index) => {
        if (response.failures[index]) return
        tally.change(old.get(memo.id!), memo)
        // One request may write a memo twice.
        if (memo.id) old.set(memo.id, memo)
      })
    else for (const memo of old.values()) tally.change(memo, undefined)
    if (!tally.isEmpty) await addToCounts(core, trans, tally)
    return response
  }

  return {
    ...memos,
    mutate(request) {
      const work = (queues.get(request.trans) ?? Promise.resolve()).then(() => writeAndCount(request))
      queues.set(
        request.trans,
        work.catch(() => undefined),
      )
      return work
    },
  }
}

async function addToCounts(core: DBCore, trans: DBCoreTransaction, tally: MemoTally): Promise<void> {
  const counts = core.table('counts')
  const months = byMonth(tally.days)
  const names = [TOTALS, ...months.keys()]
  const [totals, ...monthRows]: (CountRow | undefined)[] = await counts.getMany({ trans, keys: names })
  // Nothing was counted yet in a database that is older than the counts.
  if (!totals) return
  const rows = tally.totals.size ? [addUp(totals, tally.totals)] : []
  names.slice(1).forEach((name, index) => {
    rows.push(addUp(monthRows[index] ?? { name, counts: {} }, months.get(name)!))
  })
  if (rows.length) await counts.mutate({ type: 'put', trans, values: rows })
  await countTags(core, trans, tally)
}

async function countTags(core: DBCore, trans: DBCoreTransaction, tally: MemoTally): Promise<void> {
  const paths = [...new Set([...tally.tags.keys(), ...tally.tagUse.keys()])]
  if (!paths.length) return
  const tags = core.table('tags')
  const index = tags.schema.getIndexByKeyPath('name')!
  const found = await Promise.all(
    paths.map((path) =>
      tags.query({
        trans,
        values: true,
        limit: 1,
        query: { index, range: { type: 1, lower: path, upper: path } },
      }),
    ),
  )
  const changed: Tag[] = []
  const unused: number[] = []
  paths.forEach((name, position) => {
    const row: Tag | undefined = found[position]!.result[0]
    const count = (row?.count ?? 0) + (tally.tags.get(name) ?? 0)
    if (count > 0) {
      const latest_used_at = Math.max(row?.latest_used_at ?? 0, tally.tagUse.get(name) ?? 0)
      changed.push({ ...row, name, count, latest_used_at })
    } else if (row) unused.push(row.id!)
  })
  if (changed.length) await tags.mutate({ type: 'put', trans, values: changed })
  if (unused.length) await tags.mutate({ type: 'delete', trans, keys: unused })
}
