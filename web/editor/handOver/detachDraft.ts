/** Hands an unsent memo to the quick-note window, beside which the user can go on with other work. */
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
  const named = files.map((file) =>
    Object.fromEntries(Object.entries(file).filter(([, value]) => isPlain(value))),
  )
  try {
    await DBUtil.saveDraftFiles(draftKey, files)
    const anchor = await boundsOnScreen(editor)
    return await host.request('editor:detach-draft', { content, files: named, draftKey, anchor })
  } catch {
    return false
  }
}
