/** Turns stored memos into what cards show. */
import type { Table } from 'dexie'
import { formatSecondsToDateString } from '@common/dates'
import type { DataContext } from './context'
import { linkRows } from './links'
import { isLive, isLocalSlug, type MemoLink, type MemoRecord } from './records'
import { rowsWith } from './rowsWith'

/**
 * Completes memos for display, in place: the memos they link to and those linking to them, whether a
 * change waits for the service, and the date texts.
 */
export async function prepareMemos(context: DataContext, memos: readonly MemoRecord[]): Promise<void> {
  if (!memos.length) return
  await fillLinksAndSyncState(context, memos)
  memos.forEach(reformatDate)
}

/** What one memo is found by in the links of others: those written before it was synced hold its old slug. */
const namesOf = (memo: MemoRecord) => (memo.fake_slug ? [memo.slug, memo.fake_slug] : [memo.slug])

async function fillLinksAndSyncState({ database }: DataContext, memos: readonly MemoRecord[]): Promise<void> {
  const { links, memo_actions, memo_content_histories } = database
  const tables = [database.memos, links, memo_actions, memo_content_histories]
  await database.transaction('r', tables, async () => {
    // Few tables are asked more than they must be: a list waits for this.
    const outgoing = memos.flatMap(linkRows)
    const slugs = memos.map(({ slug }) => slug)
    const [incoming, waiting, ahead] = await Promise.all([
      rowsWith(links, 'link', memos.flatMap(namesOf)),
      rowsOfMemos(memo_actions, slugs),
      // The service may have refused an edit for good: then nothing is queued, and the text is only here.
      rowsOfMemos(memo_content_histories, slugs),
    ])
    fill(memos, {
      neighbours: await readNeighbours(database, outgoing, incoming),
      targets: groupLinks(outgoing, 'source', 'link'),
      sources: groupLinks(incoming, 'link', 'source'),
      unsynced: new Set([...waiting, ...ahead].map(({ slug }) => slug)),
    })
  })
}

/** Mostly the table is empty, and one question does for all memos. */
async function rowsOfMemos<Row extends { slug: string }>(
  table: Table<Row, number>,
  slugs: readonly string[],
): Promise<Row[]> {
  const first = await table.toCollection().limit(1).primaryKeys()
  return first.length ? rowsWith(table, 'slug', slugs) : []
}

interface Surroundings {
  /** Linked memos by every name a link may use. */
  neighbours: Map<string, MemoRecord>
  /** Names of the memos that a memo links to, by its slug. */
  targets: Map<string, Set<string>>
  /** Slugs of the memos that link to a name. */
  sources: Map<string, Set<string>>
  unsynced: Set<string>
}

function fill(memos: readonly MemoRecord[], { neighbours, targets, sources, unsynced }: Surroundings): void {
  const find = (names: Iterable<string>) =>
    [...new Set([...names].map((name) => neighbours.get(name)))]
      .filter((memo) => memo !== undefined)
      .sort((a, b) => a.created_at_long - b.created_at_long)

  for (const memo of memos) {
    // A deleted memo stays visible where it is linked to, but no longer counts as linking.
    memo.linked_memos = find(targets.get(memo.slug) ?? [])
    memo.backlinked_memos = find(namesOf(memo).flatMap((name) => [...(sources.get(name) ?? [])])).filter(
      isLive,
    )
    // The service may have refused a memo for good: then it exists only here, and nothing is queued.
    memo.is_show_cloud = unsynced.has(memo.slug) || (isLocalSlug(memo.slug) && isLive(memo))
  }
}

function groupLinks(rows: readonly MemoLink[], by: 'source' | 'link', of: 'source' | 'link') {
  const groups = new Map<string, Set<string>>()
  for (const row of rows) {
    const group = groups.get(row[by])
    if (group) group.add(row[of])
    else groups.set(row[by], new Set([row[of]]))
  }
  return groups
}

/** The memos at the other ends, by every name a link may use. Web addresses among the links find none. */
async function readNeighbours(
  { memos }: DataContext['database'],
  outgoing: readonly MemoLink[],
  incoming: readonly MemoLink[],
): Promise<Map<string, MemoRecord>> {
  const names = [...outgoing.map((row) => row.link), ...incoming.map((row) => row.source)].filter(
    (name) => !name.startsWith('http'),
  )
  if (!names.length) return new Map()
  const found = await rowsWith(memos, 'slug', names)
  const renamed = await rowsWith(memos, 'fake_slug', names.filter(isLocalSlug))
  const bare = (memo: MemoRecord): MemoRecord => ({ ...memo, linked_memos: [], backlinked_memos: [] })
  return new Map([
    ...renamed.map((memo): [string, MemoRecord] => [memo.fake_slug!, bare(memo)]),
    ...found.map((memo): [string, MemoRecord] => [memo.slug, bare(memo)]),
  ])
}

/** Texts were written for the time zone of their day; the seconds are right everywhere. */
function reformatDate(memo: MemoRecord): void {
  const text = (seconds: number | undefined) => (seconds ? formatSecondsToDateString(seconds, 0) : undefined)
  memo.created_at = text(memo.created_at_long) ?? memo.created_at
  memo.updated_at = text(memo.updated_at_long) ?? memo.updated_at ?? null
  memo.local_updated_at =
    text(memo.local_updated_at_long) ?? text(memo.updated_at_long) ?? memo.local_updated_at ?? memo.created_at
  memo.deleted_at = text(memo.deleted_at_long) ?? memo.deleted_at ?? null
}
