/** Single memos and small sets of them, completed for display. */
import type { DataContext } from '../context'
import { getTotals } from '../counts/readCounts'
import { orElse } from '../orElse'
import { prepareMemos } from '../preparation'
import { isLive, isLocalSlug, type MemoRecord } from '../records'
import { refreshAddresses } from './freshAddresses'
import type { MemoPage } from './getMemos'
import { rowsWith } from '../rowsWith'

async function shown(
  context: DataContext,
  memos: readonly (MemoRecord | undefined)[],
): Promise<MemoRecord[]> {
  const found = memos.filter((memo) => memo !== undefined)
  await prepareMemos(context, found)
  refreshAddresses(context, found)
  return found
}

/**
 * The memo with a slug, deleted or not; undefined when there is none, null when it can't be read. With the
 * flag, the memos it is linked with have their own links too.
 */
export const getMemo = (
  context: DataContext,
  slug: string,
  withTheirLinks = false,
): Promise<MemoRecord | null | undefined> =>
  orElse(context, 'Error in getMemo:', null, async () => {
    const [memo] = await shown(context, [await context.database.memos.where('slug').equals(slug).first()])
    if (memo && withTheirLinks)
      await shown(context, [...(memo.linked_memos ?? []), ...(memo.backlinked_memos ?? [])])
    return memo
  })

/** The memo that was written here under a local slug and has got the service's since. */
export const getMemoByFakeSlug = (
  context: DataContext,
  slug: string,
  withTheirLinks = false,
): Promise<MemoRecord | null> =>
  orElse(context, 'Error in getMemoByFakeSlug:', null, async () => {
    if (!isLocalSlug(slug)) return null
    const memo = await context.database.memos.where('fake_slug').equals(slug).first()
    if (!memo || memo.slug === slug) return null
    return (await getMemo(context, memo.slug, withTheirLinks)) ?? null
  })

export const getMemoBySlug = async (context: DataContext, slug: string): Promise<MemoRecord | null> =>
  (slug && (await getMemo(context, slug))) || null

async function readBySlugs(
  { database }: DataContext,
  slugs: readonly string[],
): Promise<Map<string, MemoRecord>> {
  const memos = await rowsWith(database.memos, 'slug', slugs)
  return new Map(memos.map((memo) => [memo.slug, memo]))
}

/** The memos of these slugs in their order, deleted ones included. */
export async function getSlugList(context: DataContext, slugs: readonly string[]): Promise<MemoRecord[]> {
  const found = await readBySlugs(context, slugs)
  await shown(context, [...found.values()])
  return slugs.flatMap((slug) => found.get(slug) ?? [])
}

/** The live memos of these slugs in their order. */
export async function getNewReviewList(
  context: DataContext,
  slugs: readonly unknown[],
): Promise<MemoRecord[]> {
  const texts = slugs.filter((slug) => typeof slug === 'string')
  if (texts.length < slugs.length)
    context.services.environment.log.warn('[dailyReview] getNewReviewList invalid slugs', slugs)
  return (await getSlugList(context, texts)).filter(isLive)
}

/** The live memos of these keys in their order, whatever slugs they have by now. */
export async function getLiveMemos(context: DataContext, ids: readonly number[]): Promise<MemoRecord[]> {
  const found = await context.database.memos.bulkGet([...ids])
  return shown(
    context,
    found.filter((memo) => memo && isLive(memo)),
  )
}

/** Any live memo, each as likely as the others; null when there is none. */
export async function getRandomMemo(context: DataContext): Promise<MemoRecord | null> {
  const { database, search, services } = context
  const { live } = await getTotals(database)
  const place = Math.floor(services.environment.random.number() * live)
  const { ids } = await search.find({ offset: place, limit: 1 })
  return (await shown(context, await database.memos.bulkGet(ids)))[0] ?? null
}

const NEW_MEMOS = 10

/** The live memos that came last, newest creation first. */
export async function getNewMemoList(context: DataContext): Promise<MemoPage> {
  const latest = context.database.memos.orderBy('id').reverse().filter(isLive).limit(NEW_MEMOS)
  const memos = await shown(context, await latest.toArray())
  memos.sort((a, b) => b.created_at_long - a.created_at_long)
  return { total: memos.length, memos }
}

const MOST_PINNED_SHOWN = 10

/** The pinned memos, heaviest first. */
export const getPinnedMemos = (context: DataContext): Promise<MemoRecord[]> =>
  orElse(context, 'getPinnedMemos error:', [], async () => {
    const pinned = await context.database.memos.where('pin').above(0).reverse().filter(isLive).toArray()
    return shown(context, pinned.slice(0, MOST_PINNED_SHOWN))
  })
