import { today, todayLong } from '@common/dates'
import type { DataContext } from '../context'
import { orElse } from '../orElse'
import { isPurged } from '../queries/recycleBin'
import { isLive, isLocalSlug, type MemoRecord } from '../records'
import { rowsWith } from '../rowsWith'
import { announceMemos } from './announce'
import { findMemo } from './editMemo'
import { afterUncertain, keepCreate, queueActions, takeAllBack } from './queue'
import { changeMemos, storeMemos } from './storeMemos'

type Named = Pick<MemoRecord, 'slug'> & Partial<MemoRecord>

/** Moves a memo to the recycle bin. False when there is none. */
export async function deleteMemo(
  context: DataContext,
  { slug }: Named,
  startsSync = false,
): Promise<boolean> {
  const { state, services } = context
  const { log } = services.environment
  try {
    const deleted = await changeMemos(context, async () => {
      const memo = await findMemo(context, null, slug)
      if (!memo) return null
      if (isLive(memo)) await moveToBin(context, [memo])
      return memo
    })
    if (!deleted) {
      log.warn(`Memo not found: ${slug}`)
      return false
    }
    state.deletedSlugs.push(deleted.slug)
    await announceNeighbours(context, deleted)
    if (startsSync) context.requestSync()
    return true
  } catch (error) {
    log.error('Delete memo failed:', error)
    return false
  }
}

/** `deleteMemo` for callers that are inside a change already, and for many memos at once. */
export async function moveToBin(context: DataContext, memos: readonly MemoRecord[]): Promise<void> {
  const now = context.services.environment.clock.now()
  const pins = new Map(memos.map(({ slug, pin }) => [slug, pin]))
  const deletion = { deleted_at: today(now), deleted_at_long: todayLong(now), is_deleted_elsewhere: false }
  for (const memo of memos) Object.assign(memo, { ...deletion, continued_in: undefined, pin: 0 })
  await storeMemos(context, memos)

  // Pins that wait stay queued: they count again when the deletion is undone.
  const uncertainty = await afterUncertain(context, slugsOf(memos), 'restore')
  const stillDeleted = await takeAllBack(context, slugsOf(memos), 'restore')
  const [local, known] = parted(memos)
  const deleted = known.filter(({ slug }) => !stillDeleted.has(slug))
  await queueActions(context, 'delete', deleted, (memo) => ({
    ...creationOf(memo),
    ...uncertainty(memo),
    pin: pins.get(memo.slug),
  }))
  // A create under way may arrive. It stays queued until its answer says what to delete.
  const waiting = await rowsWith(context.database.memo_actions, 'slug', slugsOf(local))
  const underWay = new Set(waiting.filter(({ sent_at }) => sent_at).map(({ slug }) => slug))
  const unsent = slugsOf(local).filter((slug) => !underWay.has(slug))
  await takeAllBack(context, unsent, 'create')
}

const slugsOf = (memos: readonly MemoRecord[]) => memos.map(({ slug }) => slug)
const creationOf = (memo: MemoRecord) => ({ created_at: memo.created_at_long })

/** Those that only this device knows, and the others. */
const parted = (memos: readonly MemoRecord[]): [MemoRecord[], MemoRecord[]] => [
  memos.filter(({ slug }) => isLocalSlug(slug)),
  memos.filter(({ slug }) => !isLocalSlug(slug)),
]

/** Takes a memo out of the recycle bin. False when there is none, or when it could not be stored. */
export const restoreMemo = (context: DataContext, { slug }: Named): Promise<boolean> =>
  restoreMemos(context, [slug])

/** Takes memos out of the recycle bin, all of them or none. False when there is none. */
export async function restoreMemos(context: DataContext, slugs: readonly string[]): Promise<boolean> {
  const restored = await orElse(context, 'Restore memo failed:', [], () => takeOutOfBin(context, slugs))
  if (!restored.length) return false
  const names = new Set([...slugs, ...slugsOf(restored)])
  context.state.deletedSlugs = context.state.deletedSlugs.filter((slug) => !names.has(slug))
  context.requestSync()
  return true
}

function takeOutOfBin(context: DataContext, slugs: readonly string[]): Promise<MemoRecord[]> {
  return changeMemos(context, async () => {
    const named = await Promise.all(slugs.map((slug) => findMemo(context, null, slug)))
    // Two of the slugs may name one memo: what was deleted twice, or got its slug from the service since.
    const bySlug = new Map(named.filter((memo) => memo !== undefined).map((memo) => [memo.slug, memo]))
    const found = [...bySlug.values()].filter((memo) => !isPurged(context, memo))
    const [local, known] = parted(found.filter((memo) => !isLive(memo)))
    const waiting = await rowsWith(context.database.memo_actions, 'slug', slugsOf(known))
    const uncertainty = await afterUncertain(context, slugsOf(known), 'delete')
    const unsent = await takeAllBack(context, slugsOf(known), 'delete')
    const revived = [...local, ...known].map(live)
    // The service never heard of their deletion, and has them pinned as they were.
    for (const { action, slug, pin } of waiting)
      if (action === 'delete' && unsent.has(slug)) bySlug.get(slug)!.pin = pin ?? 0
    await storeMemos(context, revived)
    for (const memo of local) await keepCreate(context, memo)
    const sent = known.filter(({ slug }) => !unsent.has(slug))
    await takeAllBack(context, slugsOf(sent), 'restore')
    await queueActions(context, 'restore', sent, (memo) => ({ ...creationOf(memo), ...uncertainty(memo) }))
    return found
  })
}

const live = (memo: MemoRecord): MemoRecord =>
  Object.assign(memo, { deleted_at: null, deleted_at_long: 0, pin: 0 })

/** Refreshes the memos that link to this one, and those that it links to. */
export async function announceNeighbours(context: DataContext, { slug }: MemoRecord): Promise<void> {
  const { links } = context.database
  const rows = await links.where('source').equals(slug).or('link').equals(slug).toArray()
  const slugs = new Set(rows.flatMap(({ source, link }) => [source, link]))
  slugs.delete(slug)
  if (slugs.size) await announceMemos(context, [...slugs])
}
