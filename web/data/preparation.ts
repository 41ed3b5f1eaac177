/** Turns stored memos into what cards show. */
import { formatSecondsToDateString } from '@common/dates'
import type { DataContext } from './context'
import { isLive, isLocal, isLocalSlug, type MemoLink, type MemoRecord } from './records'
import { rowsWith } from './rowsWith'

/**
 * Completes memos for display, in place: the memos they link to and those linking to them, whether a
 * change waits for the service, attachments not uploaded yet, and the date texts.
 */
export async function prepareMemos(context: DataContext, memos: readonly MemoRecord[]): Promise<void> {
  if (!memos.length) return
  await fillLinksAndSyncState(context, memos)
  for (const memo of memos) {
    prepareFiles(memo)
    reformatDate(memo)
  }
}

/** What one memo is found by in the links of others: those written before it was synced hold its old slug. */
const namesOf = (memo: MemoRecord) => (memo.fake_slug ? [memo.slug, memo.fake_slug] : [memo.slug])

async function fillLinksAndSyncState({ database }: DataContext, memos: readonly MemoRecord[]): Promise<void> {
  const { links, memo_actions } = database
  const slugs = memos.map((memo) => memo.slug)
  await database.transaction('r', database.memos, links, memo_actions, async () => {
    const [outgoing, incoming, waiting] = await Promise.all([
      rowsWith(links, 'source', slugs),
      rowsWith(links, 'link', memos.flatMap(namesOf)),
      rowsWith(memo_actions, 'slug', slugs),
    ])
    const neighbours = await readNeighbours(database, outgoing, incoming)
    const targetsBySource = groupLinks(outgoing, 'source', 'link')
    const sourcesByTarget = groupLinks(incoming, 'link', 'source')
    const find = (names: Iterable<string>) =>
      [...new Set([...names].map((name) => neighbours.get(name)))]
        .filter((memo) => memo !== undefined)
        .sort((a, b) => a.created_at_long - b.created_at_long)

    const unsynced = new Set(waiting.map(({ slug }) => slug))
    for (const memo of memos) {
      // A deleted memo stays visible where it is linked to, but no longer counts as linking.
      memo.linked_memos = find(targetsBySource.get(memo.slug) ?? [])
      memo.backlinked_memos = find(
        namesOf(memo).flatMap((name) => [...(sourcesByTarget.get(name) ?? [])]),
      ).filter(isLive)
      // The service may have refused a memo for good: then it exists only here, and nothing is queued.
      memo.is_show_cloud = unsynced.has(memo.slug) || (isLocalSlug(memo.slug) && isLive(memo))
    }
  })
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

/** An attachment that is not uploaded yet is shown from what the editor handed over. */
function prepareFiles(memo: MemoRecord): void {
  for (const file of memo.files ?? []) if (!file.id || isLocal(file.id)) file.blob = file.param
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
