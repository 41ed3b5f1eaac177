/** What the repair tools share: going through all memos, and rewriting some of them. */
import { replaceMarkup } from '@common/memos/markup'
import { DBUtil, type MemoRecord } from '@web/data'
import { catchUp } from '@web/shell/catchUp'

const PAGE_SIZE = 1000

export type OnProgress = (progress: { current: number; total: number }) => void

/** Syncs, and visits the live memos, newest first. Answers how many there are. */
export async function scanMemos(visit: (memo: MemoRecord) => void, onProgress?: OnProgress): Promise<number> {
  await catchUp()
  const ids = await DBUtil.getMemoIds(null)
  for (let start = 0; start < ids.length; start += PAGE_SIZE) {
    for (const memo of await DBUtil.getMemosByIds(ids.slice(start, start + PAGE_SIZE))) visit(memo)
    onProgress?.({ current: Math.min(start + PAGE_SIZE, ids.length), total: ids.length })
  }
  return ids.length
}

/**
 * Gives memos a new text by the ordinary edit, and syncs once. `rewrite` is handed the text as it is by now, and answers
 * null where it can't go on. Attachments stay. One failure stops no other.
 */
export async function rewriteEach<Row extends { slug: string }>(
  rows: readonly Row[],
  rewrite: (content: string, row: Row) => string | null,
  onProgress?: OnProgress,
): Promise<{ done: number; failed: number }> {
  async function edit(row: Row): Promise<boolean> {
    const memo = await DBUtil.findMemo(null, row.slug)
    const content = memo ? rewrite(memo.content, row) : null
    if (!memo || content === null) return false
    if (content === memo.content) return true
    const edited = await DBUtil.editMemo(
      { memo_id: memo.id, content, original: memo.content, source: 'web' },
      true,
    )
    return !(edited instanceof Error)
  }

  await catchUp()
  let done = 0
  for (const [place, row] of rows.entries()) {
    onProgress?.({ current: place + 1, total: rows.length })
    if (await edit(row).catch(() => false)) done++
  }
  if (done) DBUtil.sync(true)
  return { done, failed: rows.length - done }
}

/** The text without its markup, on one line. */
export function memoPreviewSnippet(content: string): string {
  const text = replaceMarkup(content, ' ').replace(/\s+/g, ' ').trim()
  return text.length > 120 ? `${text.slice(0, 120)}…` : text
}
