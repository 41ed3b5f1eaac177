/** Hands an unsent memo to the quick-note window, beside which the user can go on with other work. */
import type { DetachedDraft } from '@common/host/messages'
import { DBUtil, type MemoFile } from '@web/data'
import { boundsOnScreen, host } from '@web/services'

const isPlain = (value: unknown) => value === null || typeof value !== 'object'

/** Answers whether the other window has taken the text. Until then the editor keeps it. */
export async function detachDraft(
  content: string,
  files: readonly MemoFile[],
  draftKey: string,
  editor: Element,
): Promise<boolean> {
  const draft: DetachedDraft = {
    content,
    files: files.map((file) =>
      Object.fromEntries(Object.entries(file).filter(([, value]) => isPlain(value))),
    ),
    draftKey,
  }
  try {
    await DBUtil.saveDraftFiles(draftKey, files)
    return await host.request('editor:detach-draft', { ...draft, anchor: await boundsOnScreen(editor) })
  } catch {
    return false
  }
}
