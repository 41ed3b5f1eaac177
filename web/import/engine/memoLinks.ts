/** Names imported memos, and leads the links between them to what they are called here. */
import { batchesOf } from '@common/batches'
import { linkedSlugs, renameLinkedSlugs } from '@common/pages/memoAddress'
import { DBUtil, isLive, localSlug } from '@web/data'
import { breathe } from '@web/services/pacing'

interface LinkedMemo {
  content: string
  /** What it was called where it comes from. */
  origin?: string
  /** What it will be called here, with its old name in it: by that a later import knows it again. */
  slug?: string
}

const LOOKED_FOR_AT_ONCE = 500

async function liveAmong(names: Iterable<string>): Promise<Set<string>> {
  const live = new Set<string>()
  for (const slugs of batchesOf([...names], LOOKED_FOR_AT_ONCE))
    for (const { slug, fake_slug } of await DBUtil.getMemosByIds(await DBUtil.getMemoIds({ slugs })))
      live.add(slug).add(fake_slug ?? slug)
  return live
}

/**
 * Made of its old name: a link whose memo could not be stored leads there once a second run has brought it. A memo that
 * was imported before and deleted keeps that name.
 */
async function nameHere(memo: LinkedMemo, origin: string, now: number): Promise<string> {
  const slug = localSlug(0, origin)
  const earlier = await DBUtil.findMemo(undefined, slug)
  if (earlier && isLive(earlier)) return slug
  return (memo.slug = earlier ? localSlug(now, origin) : slug)
}

/** In a file that was put together by hand two memos may have one name: then only the first keeps it. */
function nameAll(memos: readonly LinkedMemo[], now: number): void {
  const taken = new Set<string>()
  for (const memo of memos) {
    if (!memo.origin || taken.has(memo.origin)) continue
    taken.add(memo.origin)
    memo.slug = localSlug(now, memo.origin)
  }
}

/**
 * Answers the memos that are to be stored, in their order. `known` are here already, with their slugs. Where a memo is
 * still here under its old name, links to it stay as they are.
 */
export async function leadLinks<Memo extends LinkedMemo>(
  memos: readonly Memo[],
  known: ReadonlyMap<object, string>,
  now: number,
): Promise<Memo[]> {
  const linked = new Set<string>()
  for (const { content } of memos) {
    for (const name of linkedSlugs(content)) linked.add(name)
    await breathe()
  }
  const coming = memos.filter((memo) => !known.has(memo))
  nameAll(coming, now)
  if (!linked.size) return coming
  const slugs = new Map(Array.from(await liveAmong(linked), (name) => [name, name]))
  for (const memo of memos) {
    const { origin } = memo
    if (origin && linked.has(origin) && !slugs.has(origin))
      slugs.set(origin, known.get(memo) ?? (await nameHere(memo, origin, now)))
  }
  const linking = coming.filter(({ content }) => linkedSlugs(content).length)
  for (const memo of linking) memo.content = renameLinkedSlugs(memo.content, slugs)
  // Exports begin with the newest. What others link to goes before them, so that the service rarely sees a dead link.
  const isLinking = new Set(linking)
  return [...coming.filter((memo) => !isLinking.has(memo)), ...linking.reverse()]
}
