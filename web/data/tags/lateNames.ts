/** Gives a tag its new name in texts whose writers could not know of it: they would bring the old one back. */
import type { DataContext } from '../context'
import { rewriteMemos } from '../memos/rewriteMemos'
import { isLive, type MemoRecord } from '../records'
import { rowsWith } from '../rowsWith'
import { replaceTagName } from './renamedTags'
import { formsOfTag } from './tagNames'

/** The tag was renamed elsewhere, and these were written here before the news came. Call it inside `changeMemos`. */
export async function renameInUnsent(context: DataContext, name: string, now: string): Promise<void> {
  const { memos, memo_actions } = context.database
  const tagged = await rowsWith(memos, 'tags', formsOfTag(name))
  const waiting = new Set((await memo_actions.toArray()).map(({ slug }) => slug))
  const unsent = tagged.filter((memo) => waiting.has(memo.slug) && isLive(memo))
  await rewriteMemos(context, unsent, (content) => replaceTagName(content, name, now))
}

/** These were written elsewhere, and the service has yet to hear of tags that were renamed here. Call it inside `changeMemos`. */
export async function renameInPulled(context: DataContext, pulled: readonly MemoRecord[]): Promise<void> {
  const tagged = pulled.filter((memo) => isLive(memo) && memo.tags.length > 0)
  if (!tagged.length) return
  const renames = (await context.database.tag_actions.toArray()).filter(({ action }) => action === 'rename')
  if (!renames.length) return
  await rewriteMemos(context, tagged, (content) =>
    renames.reduce((text, { name, rename }) => {
      // Moved below itself, a tag begins with its old name: a text that has the new one already must get it only once.
      const isBelowItself = rename!.startsWith(`${name}/`)
      return replaceTagName(isBelowItself ? replaceTagName(text, rename!, name) : text, name, rename!)
    }, content),
  )
}
