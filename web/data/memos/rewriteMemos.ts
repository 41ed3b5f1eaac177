import { today, todayLong } from '@common/dates'
import { applyTags, retagged } from '@common/memos/tagRule'
import type { DataContext } from '../context'
import { isLocalSlug, type MemoAction, type MemoRecord } from '../records'
import { rowsWith } from '../rowsWith'
import { applyEdit } from './editMemo'
import { addKnownVersions } from './knownVersions'
import { queueFirstEdits } from './queue'

/**
 * Changes the texts of many memos, but neither their links nor their attachments. Call it inside a change.
 *
 * Memos are written together: one by one, thousands would take minutes. Only those go alone that are new, or
 * have more waiting than an edit.
 */
export async function rewriteMemos(
  context: DataContext,
  memos: readonly MemoRecord[],
  rewrite: (content: string) => string,
): Promise<void> {
  const { memo_actions, memo_content_histories, memos: table } = context.database
  const now = context.services.environment.clock.now()
  const slugs = memos.map(({ slug }) => slug)
  const known = new Set((await rowsWith(memo_content_histories, 'slug', slugs)).map(({ slug }) => slug))
  const edits = new Map<string, MemoAction>()
  const busy = new Set<string>()
  for (const action of await rowsWith(memo_actions, 'slug', slugs)) {
    const isPlainEdit = action.action === 'edit' && action.pin === undefined && !edits.has(action.slug)
    if (isPlainEdit) edits.set(action.slug, action)
    else busy.add(action.slug)
  }

  const before: MemoRecord[] = []
  const after: MemoRecord[] = []
  const corrected: MemoRecord[] = []
  for (const memo of memos) {
    const content = rewrite(memo.content)
    if (content === memo.content) {
      // A tag that isn't in its text would stay for good.
      const current = retagged(memo)
      if (current) corrected.push(current)
      continue
    }
    if (isLocalSlug(memo.slug) || busy.has(memo.slug)) {
      await applyEdit(context, { memo_id: memo.id!, content })
      continue
    }
    const rewritten = {
      ...memo,
      content,
      local_updated_at: today(now),
      local_updated_at_long: todayLong(now),
    }
    applyTags(rewritten)
    before.push(memo)
    after.push(rewritten)
  }
  await addKnownVersions(
    context.database,
    before.filter(({ slug }) => !known.has(slug)),
  )
  await table.bulkPut([...after, ...corrected])
  // A new edit takes the place of one that waits, or is on its way.
  await memo_actions.bulkDelete(after.flatMap(({ slug }) => edits.get(slug)?.id ?? []))
  await queueFirstEdits(context, after)
}
