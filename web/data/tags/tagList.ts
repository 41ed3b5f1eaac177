/** The tags in use, as the sidebar and the editor list them. Their counts follow every write by themselves. */
import { retagged } from '@common/memos/tagRule'
import type { DataContext } from '../context'
import { getTotals, recountMemos } from '../counts/readCounts'
import { eachMemo } from '../eachMemo'
import { orElse } from '../orElse'
import type { MemoRecord, Tag, TagInfo } from '../records'
import { rowsWith } from '../rowsWith'
import { formsOfTag, tagForms } from './tagNames'
import { sortTags } from './tagOrder'

/** A tag with what the service keeps about it. */
export interface TagListEntry extends Tag {
  icon_type?: string | null
  icon_value?: string | number
  pin?: 0 | 1
  has_info?: boolean
}

export interface PinnedTag extends TagInfo {
  count: number
  has_memo: true
}

/** What is known of a tag may name it in another form than its memos do. */
const plainName = ({ name }: { name: string }) => tagForms(name).plain
const isValidInfo = (info: TagInfo) => !info.deleted_at

/** All tags that live memos carry. */
export async function readTags(context: DataContext): Promise<TagListEntry[]> {
  const { database } = context
  // Counts first, where a database has none yet.
  await getTotals(database)
  const infos = await database.tagInfos.filter(isValidInfo).toArray()
  const byName = new Map(infos.map((info) => [plainName(info), info]))
  return sortTags(context, await context.tagRows.read()).map((tag) => {
    const info = byName.get(plainName(tag))
    return info ? { ...tag, ...iconOf(info), pin: info.pin, has_info: true } : { ...tag, icon_type: 'emoji' }
  })
}

/** As `readTags`, but none where they can't be read. */
export const getTags = (context: DataContext): Promise<TagListEntry[]> =>
  orElse(context, 'Error in getTagsFromDB:', [], () => readTags(context))

const iconOf = ({ icon_type, icon_value }: TagInfo) => ({
  icon_type: icon_value ? icon_type : 'emoji',
  icon_value,
})

/** The pinned tags that live memos carry. */
export async function getPinnedTags(context: DataContext): Promise<PinnedTag[]> {
  const { database } = context
  const infos = (await database.tagInfos.where('pin').equals(1).toArray()).filter(isValidInfo)
  const used = await rowsWith(
    database.tags,
    'name',
    infos.flatMap(({ name }) => formsOfTag(name)),
  )
  const counts = new Map(used.map((tag) => [plainName(tag), tag.count]))
  const pinned = infos.flatMap((info): PinnedTag[] => {
    const count = counts.get(plainName(info))
    return count ? [{ ...info, ...iconOf(info), count, has_memo: true }] : []
  })
  return sortTags(context, pinned)
}

const RECENT_READ = 30
const RECENT_SHOWN = 10

/** The paths used last. A parent is left out where one of its sub-tags is there. */
export const loadLatestTagNames = (context: DataContext): Promise<string[]> =>
  orElse(context, 'Error in loadLatestTagNames:', [], async () => {
    const latest = context.database.tags.orderBy('latest_used_at').reverse().limit(RECENT_READ)
    const names = (await latest.toArray()).map(({ name }) => name)
    return names.filter((name) => !names.some((other) => other.startsWith(`${name}/`))).slice(0, RECENT_SHOWN)
  })

/** How many live memos carry a path or one below it. */
export async function getMemoCountByTagName(
  { database, search }: DataContext,
  path: string,
): Promise<number> {
  const forms = formsOfTag(path)
  // Memos carry the parents of their tags, so the path's own count holds those below it. Only a path that
  // begins with "/" has no parents.
  const below = path.startsWith('/') ? forms.map((form) => `${form}/`) : []
  const used = await rowsWith(database.tags, 'name', forms)
  for (const start of below) used.push(...(await database.tags.where('name').startsWith(start).toArray()))
  if (used.length < 2) return used[0]?.count ?? 0
  return (await search.find({ tag: used.map(({ name }) => name), limit: 0 })).total
}

/**
 * Reads and counts all tags anew, and answers the rows that were wrong or missing. It is a repair: they follow every
 * write by themselves.
 */
export async function rebuildTags({ database }: DataContext): Promise<Tag[]> {
  const { memos, tags, counts } = database
  return database.transaction('rw', memos, tags, counts, async () => {
    const corrected: MemoRecord[] = []
    await eachMemo(database, (memo) => {
      const current = retagged(memo)
      if (current) corrected.push(current)
    })
    await memos.bulkPut(corrected)
    return recountMemos(database)
  })
}
