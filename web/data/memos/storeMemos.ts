import type { DataContext } from '../context'
import { saveFiles, saveLinks } from '../links'
import { localId, type MemoRecord } from '../records'
import { withoutNul } from '@common/controlCharacters'
import { applyTags } from '@common/memos/tagRule'

type Storing = Pick<DataContext, 'database' | 'services'>

/**
 * Runs one change: the records, what hangs on them and the queued actions are written together or not at
 * all. Inside, wait for the database only, and read what you change: it may have changed.
 */
export function changeMemos<Result>({ database }: Storing, change: () => Promise<Result>): Promise<Result> {
  const { memos, links, files, memo_actions, memo_content_histories } = database
  const { tagInfos, tag_actions, tagSort, renamedTags, notes, history, drafts } = database
  const tables = [
    memos,
    links,
    files,
    memo_actions,
    memo_content_histories,
    tagInfos,
    tag_actions,
    tagSort,
    renamedTags,
    notes,
    history,
    drafts,
  ]
  // Only an `async` function keeps the transaction open over steps that don't read or write.
  return database.transaction('rw', tables, async () => change())
}

/**
 * Writes memos with their tags, links and attachments. Call it inside `changeMemos`. Memos without an
 * `id` are new and get one.
 */
export async function storeMemos(
  { database, services }: Storing,
  memos: readonly MemoRecord[],
): Promise<void> {
  if (!memos.length) return
  for (const memo of memos) {
    // The service can't keep this character, and must hold the very text that is here.
    memo.content = withoutNul(memo.content)
    applyTags(memo)
    // These are worked out when a memo is shown.
    delete memo.linked_memos
    delete memo.backlinked_memos
    delete memo.is_show_cloud
    for (const file of memo.files ?? []) file.id ||= localId(services.environment.random.number())
  }
  const isNew = (memo: MemoRecord) => memo.id === undefined
  for (const areNew of [true, false]) {
    const part = memos.filter((memo) => isNew(memo) === areNew)
    if (!part.length) continue
    await saveLinks(database, part, { areNew })
    await saveFiles(database, part, { areNew })
  }
  const ids = await database.memos.bulkPut(memos, { allKeys: true })
  memos.forEach((memo, index) => (memo.id = ids[index]))
}

export const storeMemo = (context: DataContext, memo: MemoRecord): Promise<void> =>
  storeMemos(context, [memo])
