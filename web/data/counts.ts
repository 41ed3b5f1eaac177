/**
 * How many live memos there are: in all, of each kind, on each day, under each tag.
 *
 * A transaction that writes memos changes these counts by the difference it makes. It does so by itself,
 * because the counting stands between the tables and whoever writes: no write can forget it, none can
 * leave half of it behind, and no list or statistic ever has to look at all memos.
 */
import { formatSecondsToDateString } from '@common/dates'
import type {
  DBCore,
  DBCoreMutateRequest,
  DBCoreMutateResponse,
  DBCoreTable,
  DBCoreTransaction,
  Middleware,
} from 'dexie'
import type { LocalDatabase } from './database'
import { getMemoEditTimeLong, isLive, type MemoFile, type MemoRecord, type Tag } from './records'

export const isImage = (file: MemoFile): boolean => !!file.type?.startsWith('image')
export const isRecording = (file: MemoFile): boolean =>
  file.type === 'audio' || !!file.type?.startsWith('record')
export const isVideo = (file: MemoFile): boolean => file.type === 'video'

/** What a memo holds. Each kind has a counter and a filter. */
export const memoKinds = {
  no_tag: (memo: MemoRecord) => !memo.tags?.length,
  image: (memo: MemoRecord) => !!memo.files?.some(isImage),
  link: (memo: MemoRecord) => !!memo.links?.length,
  record: (memo: MemoRecord) => !!memo.files?.some(isRecording),
  video: (memo: MemoRecord) => !!memo.files?.some(isVideo),
}

export type MemoKind = keyof typeof memoKinds

/** One row holds the totals, and one for each month its days. A row per day would make first loads slow. */
export interface CountRow {
  /** "totals", or a month: "2026-12" */
  name: string
  /** By kind with "live" for all, or by day: "2026-12-24" */
  counts: Record<string, number>
  /** On the totals: the time zone whose days were counted. */
  zone?: string
}

export const TOTALS = 'totals'

const currentZone = (): string => new Intl.DateTimeFormat().resolvedOptions().timeZone

/** The local day of a moment in Unix seconds. */
export const localDay = (seconds: number): string => formatSecondsToDateString(seconds, 0).slice(0, 10)

class Sums extends Map<string, number> {
  add(name: string, amount: number): void {
    const sum = (this.get(name) ?? 0) + amount
    if (sum) this.set(name, sum)
    else this.delete(name)
  }
}

/** Sums up what changes of memos mean for the counts. */
export class MemoTally {
  readonly totals = new Sums()
  readonly days = new Sums()
  readonly tags = new Sums()
  /** When a path was last given to a memo that did not have it, in Unix seconds. */
  readonly tagUse = new Map<string, number>()

  /** Takes one memo as it was and as it is now; either may be missing. */
  change(before: MemoRecord | undefined, after: MemoRecord | undefined): void {
    if (before && isLive(before)) this.#count(before, -1)
    else before = undefined
    if (!after || !isLive(after)) return
    this.#count(after, 1)
    const usedAt = getMemoEditTimeLong(after, 0)
    for (const path of after.tags ?? [])
      if (!before?.tags?.includes(path) && usedAt > (this.tagUse.get(path) ?? 0))
        this.tagUse.set(path, usedAt)
  }

  get isEmpty(): boolean {
    return !this.totals.size && !this.days.size && !this.tags.size && !this.tagUse.size
  }

  #count(memo: MemoRecord, amount: 1 | -1): void {
    this.totals.add('live', amount)
    for (const [kind, isOfKind] of Object.entries(memoKinds))
      if (isOfKind(memo)) this.totals.add(kind, amount)
    this.days.add(localDay(memo.created_at_long), amount)
    for (const path of memo.tags ?? []) this.tags.add(path, amount)
  }
}

function addUp(row: CountRow, changes: Iterable<[string, number]>): CountRow {
  const counts = new Sums(Object.entries(row.counts))
  for (const [name, amount] of changes) counts.add(name, amount)
  return { ...row, counts: Object.fromEntries(counts) }
}

function byMonth(days: Iterable<[string, number]>): Map<string, [string, number][]> {
  const months = new Map<string, [string, number][]>()
  for (const [day, count] of days) {
    const month = day.slice(0, 7)
    const list = months.get(month)
    if (list) list.push([day, count])
    else months.set(month, [[day, count]])
  }
  return months
}

/** Tables that a write of memos changes too. */
const COUNTED = ['counts', 'tags', 'tagTree']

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

export const emptyTotals = (): CountRow => ({ name: TOTALS, counts: {}, zone: currentZone() })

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
  await core.table('tagTree').mutate({ type: 'deleteRange', trans, range: EVERYTHING })
}

/** Memos read at a time where all must be read. */
const BATCH = 1000

/** Walks over all memos by their key, without holding more than a batch of them. */
export async function eachMemo(database: LocalDatabase, visit: (memo: MemoRecord) => void): Promise<void> {
  for (let last = 0; ;) {
    const batch = await database.memos.where('id').above(last).limit(BATCH).toArray()
    batch.forEach(visit)
    if (batch.length < BATCH) return
    last = batch.at(-1)!.id!
  }
}

/** Counts everything anew and answers the tag rows that were wrong or missing. */
export async function recountMemos(database: LocalDatabase): Promise<Tag[]> {
  const { memos, tags, counts, tagTree } = database
  return database.transaction('rw', memos, tags, counts, tagTree, async () => {
    const tally = new MemoTally()
    await eachMemo(database, (memo) => tally.change(undefined, memo))

    const stored = new Map((await tags.toArray()).map((tag) => [tag.name, tag]))
    const wrong: Tag[] = []
    for (const [name, count] of tally.tags) {
      const row = stored.get(name)
      stored.delete(name)
      if (row?.count !== count) wrong.push({ latest_used_at: tally.tagUse.get(name), ...row, name, count })
    }
    const ids = await tags.bulkPut(wrong, { allKeys: true })
    wrong.forEach((tag, index) => (tag.id = ids[index]))
    await tags.bulkDelete([...stored.values()].map((tag) => tag.id!))
    if (stored.size || wrong.length) await tagTree.clear()

    await counts.clear()
    await counts.bulkPut([
      addUp(emptyTotals(), tally.totals),
      ...[...byMonth(tally.days)].map(([name, days]) => ({ name, counts: Object.fromEntries(days) })),
    ])
    return wrong
  })
}

/** How many live memos there are, and how many of each kind. */
export async function getTotals(database: LocalDatabase): Promise<Record<MemoKind | 'live', number>> {
  const row = (await database.counts.get(TOTALS)) ?? (await countAnew(database))
  return { live: 0, no_tag: 0, image: 0, link: 0, record: 0, video: 0, ...row.counts }
}

/** How many live memos were written on each local day, "YYYY-MM-DD". */
export async function getDayCounts(database: LocalDatabase): Promise<Record<string, number>> {
  // Elsewhere on earth, a memo belongs to another day.
  if ((await database.counts.get(TOTALS))?.zone !== currentZone()) await countAnew(database)
  const months = await database.counts.where('name').notEqual(TOTALS).toArray()
  return Object.assign({}, ...months.map(({ counts }) => counts))
}

async function countAnew(database: LocalDatabase): Promise<CountRow> {
  await recountMemos(database)
  return (await database.counts.get(TOTALS))!
}
