import { linkedSlugs, renameLinkedSlugs } from '@common/pages/memoAddress'
import type { DataContext } from '../context'
import { isLocalSlug } from '../records'
import { rowsWith } from '../rowsWith'

/**
 * The text with its links to memos that only this device knew: where the service has one by now, the link names it as
 * the service does, or it would lead nowhere on other devices. Call it inside `changeMemos`.
 */
export async function withCurrentLinks(
  { database }: Pick<DataContext, 'database'>,
  content: string,
): Promise<string> {
  if (!content.includes('memo_id=local_')) return content
  const linked = await rowsWith(database.memos, 'fake_slug', linkedSlugs(content))
  const known = linked.filter(({ slug }) => !isLocalSlug(slug))
  return renameLinkedSlugs(content, new Map(known.map(({ fake_slug, slug }) => [fake_slug!, slug])))
}
