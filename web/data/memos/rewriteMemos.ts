import { today, todayLong } from '@common/dates'
import { applyTags } from '@common/memos/tagRule'
import type { DataContext } from '../context'
import { isLocalSlug, type MemoRecord } from '../records'
import { applyEdit } from './editMemo'
import { addKnownVersions } from './knownVersions'
import { queueFirstEdits } from './queue'

/**
 * Changes the texts of many memos, but neither their links nor their attachments. Call it inside a change.
 *
 * Most memos agree with the service and have nothing queued. They are written together: one by one,
 * thousands would take minutes.
 */
export async function rewriteMemos(
  context: DataContext,
  memos: readonly MemoRecord[],
  rewrite: (content: string) => string,
): Promise<void> {
  const { database, services } = context
  const now = services.environment.clock.now()
  const waiting = [
    ...(await database.memo_actions.toArray()),
    ...(await database.memo_content_histories.toArray()),
  ]
  const busy = new Set(waiting.map(({ slug }) => slug))

  const before: MemoRecord[] = []
  const after: MemoRecord[] = []
  for (const memo of memos) {
    const content = rewrite(memo.content)
    if (content === memo.content) continue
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
  await addKnownVersions(database, before)
  await database.memos.bulkPut(after)
  await queueFirstEdits(context, after)
}
