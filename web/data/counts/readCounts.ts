/*
 * Answers how many memos there are from the stored `counts` rows, and rebuilds those where they
 * cannot serve. A recount feeds each memo to a MemoTally as newly arrived, then corrects the tag
 * rows and replaces the `counts` rows in the same transaction. Both readers look at the totals row
 * first: one asks whether it covers all types, the other whether its zone is current, and either
 * may start a recount before it answers.
 */
import type { LocalDatabase } from '../database'
import { eachMemo } from '../eachMemo'
import type { Tag } from '../records'
import { addUp, byMonth, countsAllTypes, currentZone, emptyTotals, TOTALS, type CountRow } from './countRows'
import { type MemoKind, memoTypes } from '../memoTypes'
import { MemoTally } from './memoTally'

/** Counts everything anew and answers the tag rows that were wrong or missing. */
export async function recountMemos(database: LocalDatabase): Promise<Tag[]> {
  const { memos, tags, counts } = database
  return database.transaction('rw', memos, tags, counts, async () => {
    const tally = new MemoTally()
    await eachMemo(database, (memo) => tally.change(undefined, memo))

    const stored = new Map((await tags.toArray()).map((tag) => [tag.name, tag]))
    const wrong: Tag[] = []
    for (const [name, count] of tally.tags) {
      const row = stored.get(name)
      // Names still in `stored` after the loop have no live memo left, and their rows are deleted
      // below.
      stored.delete(name)
      // With a row of id 7 and count 3 and a tally of 2, the result keeps id 7 and the row's own
      // latest_used_at; tagUse fills in only where the row lacks that field.
      if (row?.count !== count) wrong.push({ latest_used_at: tally.tagUse.get(name), ...row, name, count })
    }
    const ids = await tags.bulkPut(wrong, { allKeys: true })
    // New rows get their keys here, so the caller receives them as stored.
    wrong.forEach((tag, index) => (tag.id = ids[index]))
    await tags.bulkDelete([...stored.values()].map((tag) => tag.id!))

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
  const stored = await database.counts.get(TOTALS)
  const { counts } = stored && countsAllTypes(stored) ? stored : await countAnew(database)
  const names = ['live', ...Object.values(memoTypes).map(({ count }) => count)] as const
  return Object.fromEntries(names.map((name) => [name, counts[name] ?? 0])) as Record<
    MemoKind | 'live',
    number
  >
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
