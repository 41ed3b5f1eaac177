import type { DataContext } from '../context'
import { isLocalSlug } from '../records'
import { rowsWith } from '../rowsWith'

const LINK_TO_LOCAL_MEMO = /memo_id=(local_[\w.]+)/g

/**
 * The text with its links to memos that only this device knew: where the service has one by now, the link names it as
 * the service does, or it would lead nowhere on other devices. Call it inside `changeMemos`.
 */
export async function withCurrentLinks(
  { database }: Pick<DataContext, 'database'>,
  content: string,
): Promise<string> {
  if (!content.includes('memo_id=local_')) return content
  const linked = [...content.matchAll(LINK_TO_LOCAL_MEMO)].map(([, slug]) => slug!)
  const known = (await rowsWith(database.memos, 'fake_slug', linked)).filter(({ slug }) => !isLocalSlug(slug))
  const slugs = new Map(known.map(({ fake_slug, slug }) => [fake_slug, slug]))
  return content.replace(LINK_TO_LOCAL_MEMO, (link, slug) =>
    slugs.has(slug) ? `memo_id=${slugs.get(slug)}` : link,
  )
}
